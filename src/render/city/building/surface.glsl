// Inputs and helpers shared by the shaders of walls, windows and roofs.
#include <city/hash>
#include <city/air>

uniform sampler2D aoTexture;
uniform sampler2D gradientTexture;
uniform sampler2D noiseTexture;
uniform vec3 skyColor;
uniform vec3 groundColor;

// On walls: x counts bays of 3 m, y counts storeys from the ground; y is 0 where there are no windows. On roofs one unit
// is 10 m: on flat ones along the building's sides, on slopes x is along the ridge, and y down from it.
varying vec2 vUv;
varying vec3 vNormal;
varying vec3 vWorldNormal;
varying vec3 vWorldPosition;
varying vec3 vViewPosition;
varying float vSurfaceUpness;
varying float vHeight;
varying float vRelativeHeight;
varying float vTerrainHeight;
flat varying float vBuildingSeed;
flat varying float vBuildingMaterial;
flat varying float vBuildingRoof;

const int BRICK = 1, GLASS = 2, CONCRETE = 3, WOOD = 4, STONE = 5, PLASTER = 6, METAL = 7;

int codeOf(float channel) {
  return min(int(channel * 255.0 + 0.5), 7);
}

// The material of the facade. Buildings whose map data names none get one of four by their seed.
int facadeCode() {
  int code = codeOf(vBuildingMaterial);
  if (code > 0) return code;
  float pick = fract(7.13 * vBuildingSeed);
  return pick < 0.25 ? STONE : pick < 0.5 ? BRICK : pick < 0.75 ? GLASS : CONCRETE;
}

vec3 sunDirection() {
  return normalize(vec3(lightDirX, lightDirY, lightDirZ));
}

// Multiplies a colour by `factor`: below 1 darkens, above 1 brightens. `weight` is the strength of the effect, 0 to 1.
vec3 shade(vec3 color, float factor, float weight) {
  return color * mix(1.0, factor, weight);
}

// 1 up to the distance `inner`, 0 from `outer` on.
float lineAt(float distance, float inner, float outer) {
  return 1.0 - smoothstep(inner, outer, distance);
}

// 1 near the point where a repeating position (0 to 1) wraps around.
float seam(float position, float inner, float outer) {
  return lineAt(min(position, 1.0 - position), inner, outer);
}
