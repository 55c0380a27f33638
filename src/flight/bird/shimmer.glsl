uniform float iriTime;
uniform float iriMix;
uniform float iriStrength;
uniform vec3 iriPalette[5];
varying vec3 featherPosition;

// Round the palette and back to its start.
vec3 iridescence(float phase) {
  float at = fract(phase) * 5.0;
  vec3 color = mix(iriPalette[0], iriPalette[1], smoothstep(0.0, 1.0, at));
  color = mix(color, iriPalette[2], smoothstep(1.0, 2.0, at));
  color = mix(color, iriPalette[3], smoothstep(2.0, 3.0, at));
  color = mix(color, iriPalette[4], smoothstep(3.0, 4.0, at));
  return mix(color, iriPalette[0], smoothstep(4.0, 5.0, at));
}

// Two sheens that drift over the feathers as the bird, the eye and time move. Where a feather faces the eye it keeps its
// own dark colour; the sheen lies where it bends away, and draws the shape of the bird. `facing`: 1 towards the eye.
vec3 shimmer(vec3 color, float facing) {
  vec3 toEye = normalize(cameraPosition - featherPosition);
  float drift = iriTime * 0.002;
  float seen = dot(toEye, vec3(0.4, 0.7, 0.3));
  float first = dot(featherPosition, vec3(0.015, 0.02, 0.01)) + 0.5 * seen + drift;
  float second = dot(featherPosition, vec3(-0.03, 0.01, 0.025)) + 0.3 * seen + 1.7 * drift;
  vec3 sheen = mix(iridescence(first), iridescence(second), 0.35);
  return mix(color, sheen, iriStrength * iriMix * mix(1.5, 0.1, facing));
}
