uniform sampler2D tWindowBloom;
uniform float windowBloomStrength;

// The brightest lamps keep their colour and don't burn out to white.
vec3 windowGlow(vec2 uv) {
  vec3 glow = texture2D(tWindowBloom, uv).rgb * 2.0 * windowBloomStrength; // the windows were drawn at half their light
  return glow / (1.0 + 0.6 * max(max(glow.r, glow.g), glow.b));
}
