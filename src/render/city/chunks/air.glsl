// Fog and fading with distance. Every material of the city applies them last.
#include <city/worldEdge>

uniform vec3 fogColor;
uniform float fogDensity;
uniform float groundFogStrength;
uniform float groundFogHeight;
uniform float groundLevel;
uniform float farFadeStart;
uniform float farFadeEnd;

// Distance from the camera along its viewing direction, in metres (approximate).
float viewDepth() {
  return gl_FragCoord.z / gl_FragCoord.w;
}

// How much a surface faces the camera, 1 is fully. The colours were tuned with the normal in view space and the
// position in world space, for a camera that looks north. This formula gives the same result for all other directions.
float facingEye(vec3 normal, vec3 world) {
  vec3 toEye = normalize(cameraPosition - world);
  return normal.y * toEye.y + normal.z * length(toEye.xz);
}

vec3 throughFog(vec3 color, vec3 world, float terrainHeight) {
  float fog = clamp(1.0 - exp(-fogDensity * viewDepth()), 0.0, 1.0);
  if (groundFogStrength > 0.0) {
    float height = world.y - groundLevel - terrainHeight;
    float low = 1.0 - clamp(height / groundFogHeight, 0.0, 1.0);
    fog = clamp(fog + low * low * groundFogStrength, 0.0, 1.0);
  }
  return mix(color, fogColor, fog);
}

// Fades into the fog's colour far away. `smoothstep` doesn't allow equal limits, but the limits are equal when the fade
// is switched off.
vec3 farFade(vec3 color) {
  return mix(color, fogColor, smoothstep(farFadeStart, max(farFadeEnd, farFadeStart + 1.0), viewDepth()));
}

// Fades into the fog's colour towards the city's edge, and draws nothing beyond.
vec3 worldEdgeFade(vec3 color, vec3 world) {
  float clearness = clearnessAtEdge(world, cameraPosition);
  if (clearness <= 0.0) discard;
  return mix(fogColor, color, clearness);
}

vec3 throughAir(vec3 color, vec3 world, float terrainHeight) {
  return worldEdgeFade(farFade(throughFog(color, world, terrainHeight)), world);
}
