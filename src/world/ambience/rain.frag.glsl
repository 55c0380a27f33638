uniform float opacity;
varying vec3 vStreak;

// Thin and dark where it comes from, thick and bright ahead.
void main() {
  float ahead = 0.5 + 0.5 * vStreak.y;
  vec3 color = mix(vec3(0.1, 0.2, 0.3), vec3(0.9), ahead);
  gl_FragColor = vec4(color, opacity * vStreak.z * mix(0.25, 1.0, ahead));
}
