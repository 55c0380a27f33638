// A plane of 2 by 2, or a triangle twice as large, covers the whole target, whatever the camera.
varying vec2 vUv;

void main() {
  vUv = position.xy * 0.5 + 0.5;
  gl_Position = vec4(position.xy, 0.0, 1.0);
}
