// Places the buildings of a tile, which share one mesh. `uv1` identifies each building: x = facade code + the
// building's seed, y = roof code + number of storeys / 20.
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
varying vec3 vViewPosition; // from the vertex to the camera, in view space
varying float vSurfaceUpness; // 1 on flat roofs, 0 on walls
varying float vHeight; // y within the tile's own coordinates
varying float vRelativeHeight;
varying float vTerrainHeight;
// These values are the same at every vertex of a building. They are `flat`, because interpolation would add rounding
// errors, which make the hashes flicker.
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
  // Shifts the depth of each building a little by its seed, so that walls in the same plane don't flicker. The shift is
  // limited, because far away, where depth is coarse, it would sink low houses into the ground.
  gl_Position.z += vBuildingSeed * min(0.00002 * gl_Position.w, 0.001);
}
