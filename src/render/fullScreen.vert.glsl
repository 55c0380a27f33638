// A plane of 2 by 2 covers the whole target, whatever the camera.
varying vec2 vUv;

void main() {
  vUv = uv;
  gl_Position = vec4(position.xy, 0.0, 1.0);
}
