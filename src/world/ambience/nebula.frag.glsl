uniform float uTime;
uniform float uOpacity;
uniform vec3 uFogColor;
uniform vec3 uColor1;
uniform vec3 uColor2;
uniform vec3 uColor3;
varying vec3 vDirection;

float veil(vec3 p) {
  return 0.5 * simplexNoise(p) + 0.24 * simplexNoise(2.1 * p) + 0.115 * simplexNoise(4.41 * p);
}

void main() {
  vec3 d = normalize(vDirection);
  float band = smoothstep(-0.12, 0.01, d.y) * (1.0 - smoothstep(0.5, 0.85, d.y));
  if (band < 0.001) discard;

  float t = uTime * 0.01;
  vec3 p = 2.2 * d;
  float w1 = simplexNoise(0.5 * p + vec3(0.08 * t, 0.0, 0.0));
  float w2 = simplexNoise(0.5 * p + vec3(0.0, 0.06 * t, 4.3));
  vec3 q = p + 0.3 * vec3(w1, w2, 0.7 * w1 - 0.3 * w2);

  float a = smoothstep(-0.1, 0.7, veil(q + vec3(0.2, 0.08, -0.14) * t));
  float b = smoothstep(-0.05, 0.7, veil(1.1 * q + vec3(-0.12, 0.1, 0.0) * t + 8.0));
  float gathered = smoothstep(-0.1, 0.8, simplexNoise(0.6 * d + vec3(1.5, 0.3, 0.7)));
  a *= gathered;
  b *= 0.6 + 0.4 * gathered;

  vec3 color = uColor1 * a + uColor2 * b + 2.0 * uColor3 * a * b;
  color += vec3(0.08, 0.05, 0.1) * smoothstep(0.15, 0.5, a * b);
  color = 0.92 * color + 0.08 * 0.7 * uFogColor;
  gl_FragColor = vec4(color, band * max(a, b) * uOpacity);
}
