uniform float cameraNear;
uniform float cameraFar;

/** Nothing has been drawn there. */
bool isSky(float depth) {
  return depth > 0.9999;
}

/** In units of the scene, along the camera's axis. */
float distanceOf(float depth) {
  return cameraNear * cameraFar / (cameraFar - depth * (cameraFar - cameraNear));
}
