uniform vec3 glowColor;
uniform float glowIntensity;
uniform float glowFalloff;

varying vec2 vCorner;

void main() {
  float away = 2.0 * length(vCorner);
  float core = 1.0 - smoothstep(0.0, 0.3, away);
  float inner = 1.0 - smoothstep(0.0, 0.6, away);
  float outer = 1.0 - smoothstep(0.0, 1.0, away);
  float glow = pow(core + 0.5 * inner + 0.2 * outer, glowFalloff);
  float alpha = 0.9 * glow;
  if (alpha < 0.01) discard;
  gl_FragColor = vec4(glowColor * glow * glowIntensity, alpha);
}
