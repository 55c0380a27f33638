uniform sampler2D tDiffuse;
uniform vec2 resolution;
varying vec2 vUv;

void main() {
  vec4 sum = vec4(0.0);
  for (int x = -1; x <= 1; x++) {
    for (int y = -1; y <= 1; y++) sum += texture2D(tDiffuse, vUv + vec2(x, y) / resolution);
  }
  gl_FragColor = sum / 9.0;
}
