uniform float uOpacity;
uniform vec3 uFogColor;
uniform vec3 uColor1;
uniform vec3 uColor2;
uniform vec3 uColor3;
varying vec3 vDirection;
varying vec3 vVeils;

void main() {
  float height = normalize(vDirection).y;
  float band = smoothstep(-0.12, 0.01, height) * (1.0 - smoothstep(0.5, 0.85, height));
  float gathered = smoothstep(-0.1, 0.8, vVeils.z);
  float a = smoothstep(-0.1, 0.7, vVeils.x) * gathered;
  float b = smoothstep(-0.05, 0.7, vVeils.y) * (0.6 + 0.4 * gathered);

  vec3 color = uColor1 * a + uColor2 * b + 2.0 * uColor3 * a * b;
  color += vec3(0.08, 0.05, 0.1) * smoothstep(0.15, 0.5, a * b);
  color = 0.92 * color + 0.08 * 0.7 * uFogColor;
  gl_FragColor = vec4(color, band * max(a, b) * uOpacity);
}
