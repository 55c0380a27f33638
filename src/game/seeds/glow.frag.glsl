varying vec2 vPlace;
varying float vStrength;

void main() {
  float light = max(0.0, 1.0 - length(vPlace));
  gl_FragColor = vec4(1.0, 0.82, 0.25, 0.6 * vStrength * light * light);
}
