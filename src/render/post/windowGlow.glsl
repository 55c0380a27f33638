uniform sampler2D tWindowBloom;
uniform float windowBloomStrength;

// Light to add to a pixel. It is limited, so that bright lamps keep their colour and don't turn white.
vec3 windowGlow(vec2 uv) {
  vec3 glow = texture2D(tWindowBloom, uv).rgb * 2.0 * windowBloomStrength; // the windows are drawn at half brightness
  return glow / (1.0 + 0.6 * max(max(glow.r, glow.g), glow.b));
}
