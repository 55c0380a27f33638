uniform float distanceFadeStrength;
uniform float distanceFadeNear;
uniform float distanceFadeFar;
uniform float distanceFadePower;
uniform bool distanceFadeReverse;

/** How far the city has faded at a place, by its horizontal distance from the eye. */
float distanceFade(vec3 place, vec3 eye) {
  if (distanceFadeStrength <= 0.0) return 0.0;
  float span = max(distanceFadeFar - distanceFadeNear, 0.001);
  float share = clamp((distance(place.xz, eye.xz) - distanceFadeNear) / span, 0.0, 1.0);
  if (distanceFadeReverse) share = 1.0 - share;
  return pow(share, distanceFadePower) * distanceFadeStrength;
}
