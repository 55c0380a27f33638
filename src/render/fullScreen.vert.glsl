// Covers the whole render target, whatever the camera is. Needs a plane of 2 by 2 units, or a triangle of twice that
// size.
varying vec2 vUv;

void main() {
  vUv = position.xy * 0.5 + 0.5;
  gl_Position = vec4(position.xy, 0.0, 1.0);
}
