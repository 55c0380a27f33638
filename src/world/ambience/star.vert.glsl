uniform float time;
uniform float pixelRatio;
attribute float phase;
attribute float aSize;
varying float vTwinkle;

void main() {
  vTwinkle = 0.5 + 0.5 * sin(0.4 * time + phase);
  gl_PointSize = 2.0 * aSize * pixelRatio; // half of the size is the halo
  vec4 place = projectionMatrix * vec4(mat3(viewMatrix) * position, 1.0); // position relative to the camera
  gl_Position = place.xyww; // largest depth: behind all buildings
}
