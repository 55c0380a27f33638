// One mesh holds a tile's buildings. The second texture coordinate says which is which:
// x = facade code + the building's seed, y = roof code + its storeys / 20.
#include <city/terrain>

#ifdef USE_UV2_SEED
attribute vec2 uv1;
#else
uniform float buildingSeed;
#endif

varying vec2 vUv;
varying vec3 vNormal; // in view space
varying vec3 vWorldNormal;
varying vec3 vWorldPosition;
varying vec3 vViewPosition; // from here to the eye
varying float vSurfaceUpness; // 1 on flat roofs, 0 on walls
varying float vHeight; // above the tile's own zero
varying float vRelativeHeight;
varying float vTerrainHeight;
// The same at every corner of a building: blending it would only add an error, and every hash would flicker.
flat varying float vBuildingSeed;
flat varying float vBuildingMaterial;
flat varying float vBuildingRoof;

void main() {
  vUv = uv;
  vNormal = normalize(normalMatrix * normal);
  vWorldNormal = normalize(mat3(modelMatrix) * normal);
  vSurfaceUpness = abs(vWorldNormal.y);

  vTerrainHeight = terrainHeightAt((modelMatrix * vec4(position, 1.0)).xz);
  vec4 displaced = vec4(position + vec3(0.0, vTerrainHeight, 0.0), 1.0);
  vec4 inView = modelViewMatrix * displaced;
  vWorldPosition = (modelMatrix * displaced).xyz;
  vViewPosition = -inView.xyz;
  vHeight = displaced.y;
  vRelativeHeight = (displaced.y + 150.0) / 300.0;

  #ifdef USE_UV2_SEED
  vBuildingSeed = fract(uv1.x);
  vBuildingMaterial = floor(uv1.x) / 255.0;
  vBuildingRoof = floor(uv1.y) / 255.0;
  #else
  vBuildingSeed = buildingSeed;
  vBuildingMaterial = 0.0;
  vBuildingRoof = 0.0;
  #endif

  gl_Position = projectionMatrix * inView;
  // Walls of two buildings in one plane must not flicker: each building stands at a depth of its own. Far away depth is
  // coarse, and the same step would sink low houses into the ground.
  gl_Position.z += vBuildingSeed * min(0.00002 * gl_Position.w, 0.001);
}
