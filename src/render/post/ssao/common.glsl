// Shared by all modes. Each mode implements `shading`, the factor for the brightness of a pixel.
uniform sampler2D tDiffuse;
uniform sampler2D tDepth;
uniform vec2 resolution;
uniform float cameraNear;
uniform float cameraFar;
uniform float intensity;
uniform float fogDensity;

varying vec2 vUv;

// Distance from the camera along its viewing direction, in metres. `texels`: offset from the current pixel.
float readDepth(vec2 texels) {
  float z = texture2D(tDepth, clamp(vUv + texels / resolution, 0.001, 0.999)).r;
  return cameraNear * cameraFar / (cameraFar - z * (cameraFar - cameraNear));
}

// Implemented by each mode. `depth`: distance of the current pixel in metres.
float shading(float depth);

void main() {
  gl_FragColor = texture2D(tDiffuse, vUv);
  if (texture2D(tDepth, vUv).r > 0.9999) return; // sky
  float depth = readDepth(vec2(0.0));
  gl_FragColor.rgb *= mix(1.0, shading(depth), exp(-fogDensity * depth)); // shading fades in the fog
}
