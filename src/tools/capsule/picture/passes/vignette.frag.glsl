uniform sampler2D tDiffuse;
uniform float vignetteOffset;
uniform float vignetteDarkness;

varying vec2 vUv;

void main() {
  vec4 color = texture2D(tDiffuse, vUv);
  vec2 away = (vUv - 0.5) * vignetteOffset;
  gl_FragColor = vec4(color.rgb * mix(1.0, 1.0 - dot(away, away), vignetteDarkness), color.a);
}
