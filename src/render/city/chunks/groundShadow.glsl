// Soft shadows around buildings, read from the texture of their footprints.
#ifdef USE_BUILDING_GROUND_SHADOWS
uniform sampler2D buildingShadowMap;
uniform vec4 shadowMapBounds; // centre x, centre z, half width, half depth
uniform float shadowStrength;
uniform vec3 shadowColor;

vec3 underBuildings(vec3 color, vec2 world) {
  // The top of the texture is north, which is negative z.
  vec2 fromCenter = vec2(world.x - shadowMapBounds.x, shadowMapBounds.y - world.y);
  vec2 place = fromCenter / (2.0 * shadowMapBounds.zw) + 0.5;
  bool covered = all(equal(place, clamp(place, 0.0, 1.0)));
  float footprint = covered ? texture2D(buildingShadowMap, place).r : 0.0;
  float shadow = max(0.0, (footprint - 0.05) / 0.95);
  return mix(color, shadowColor, shadow * shadow * shadowStrength);
}
#else
vec3 underBuildings(vec3 color, vec2 world) {
  return color;
}
#endif
