uniform float cameraNear;
uniform float cameraFar;

/** Whether nothing was drawn at this depth. */
bool isSky(float depth) {
  return depth > 0.9999;
}

/** Distance of a depth from the camera, along its axis, in units of the scene. */
float distanceOf(float depth) {
  return cameraNear * cameraFar / (cameraFar - depth * (cameraFar - cameraNear));
}
