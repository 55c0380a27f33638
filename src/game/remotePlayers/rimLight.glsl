// A faint light from below and behind, so that dark birds stand out against the city.
vec3 rimLight(vec3 normal) {
  float facing = max(0.0, dot(normal, normalize(vec3(0.0, -0.2, 0.2))));
  return vec3(0.251, 0.251, 0.333) * 0.8 * facing * facing;
}
