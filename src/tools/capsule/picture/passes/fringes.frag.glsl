// Chromatic aberration: red and blue drift apart towards the edges, as behind a simple lens.
uniform sampler2D tDiffuse;
uniform float chromaticAberrationStrength;

varying vec2 vUv;

void main() {
  vec2 away = vUv - 0.5;
  vec2 shift = away * length(away) * chromaticAberrationStrength;
  float red = texture2D(tDiffuse, vUv + shift).r;
  float green = texture2D(tDiffuse, vUv).g;
  float blue = texture2D(tDiffuse, vUv - shift).b;
  gl_FragColor = vec4(red, green, blue, 1.0);
}
