uniform float iriTime;
uniform float iriMix;
uniform float iriStrength;
uniform vec3 iriPalette[5];
varying vec3 featherPosition;

// Blends through the colours of the palette. A phase of 1 is back at the first colour.
vec3 iridescence(float phase) {
  float at = fract(phase) * 5.0;
  vec3 color = mix(iriPalette[0], iriPalette[1], smoothstep(0.0, 1.0, at));
  color = mix(color, iriPalette[2], smoothstep(1.0, 2.0, at));
  color = mix(color, iriPalette[3], smoothstep(2.0, 3.0, at));
  color = mix(color, iriPalette[4], smoothstep(3.0, 4.0, at));
  return mix(color, iriPalette[0], smoothstep(4.0, 5.0, at));
}

// Adds two sheens to the colour of a feather, which drift as the bird, the eye and time move. Feathers that face the
// eye keep their own dark colour; the sheen lies where they bend away, and draws the shape of the bird. `facing`: 1 for
// a feather that faces the eye, 0 for one seen from its edge.
vec3 shimmer(vec3 color, float facing) {
  vec3 toEye = normalize(cameraPosition - featherPosition);
  float drift = iriTime * 0.002;
  float seen = dot(toEye, vec3(0.4, 0.7, 0.3));
  float first = dot(featherPosition, vec3(0.015, 0.02, 0.01)) + 0.5 * seen + drift;
  float second = dot(featherPosition, vec3(-0.03, 0.01, 0.025)) + 0.3 * seen + 1.7 * drift;
  vec3 sheen = mix(iridescence(first), iridescence(second), 0.35);
  return mix(color, sheen, iriStrength * iriMix * mix(1.5, 0.1, facing));
}
