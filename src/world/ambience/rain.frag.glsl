uniform float opacity;
varying vec3 vStreak;

// Draws a streak of rain: faint and dark at its back end, clear and bright at its front.
void main() {
  float ahead = 0.5 + 0.5 * vStreak.y;
  vec3 color = mix(vec3(0.1, 0.2, 0.3), vec3(0.9), ahead);
  gl_FragColor = vec4(color, opacity * vStreak.z * mix(0.25, 1.0, ahead));
}
