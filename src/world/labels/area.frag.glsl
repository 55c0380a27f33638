// Depth of the picture behind the names. Only valid if `sceneDepthEnabled` is 1.
uniform sampler2D tSceneDepth;
uniform float sceneDepthEnabled;
uniform float cameraNear;
uniform float cameraFar;
uniform vec2 screenResolution;

// A name fades where the scene is nearer to the camera than the name, by these distances in metres.
const float OCCLUSION_NEAR = 60.0;
const float OCCLUSION_FAR = 150.0;

float softShadow(vec2 pixel, float radius) {
  float sum = sampleLetters(pixel);
  for (int i = 0; i < 8; i++) {
    float angle = 0.785398 * float(i);
    sum += sampleLetters(pixel + radius * vec2(cos(angle), sin(angle)));
  }
  return sum / 9.0;
}

void main() {
  float size = vFace.z / 96.0;
  float letter = 0.72 * letters(vPixel);
  float shadow = 0.6 * softShadow(vPixel - vec2(3.0, -8.0) * size, 7.0 * size);
  gl_FragColor = overShadow(vec3(238.0, 234.0, 226.0) / 255.0, letter, shadow);
  if (sceneDepthEnabled > 0.5) {
    float depth = texture2D(tSceneDepth, gl_FragCoord.xy / screenResolution).r;
    float sceneDistance = cameraNear * cameraFar / (cameraFar - depth * (cameraFar - cameraNear));
    gl_FragColor.a *= 1.0 - smoothstep(OCCLUSION_NEAR, OCCLUSION_FAR, vViewDistance - sceneDistance);
  }
  if (gl_FragColor.a < 0.003) discard;
}
