// Deforms a sphere (radius 5 m, centre 12 m above ground) into the crown of a tree. Its shape depends on the tree's
// position.
#include <city/hash>
#include <city/terrain>
#include <city/sway>

varying vec3 vWorldPosition;
varying vec3 vNormal; // in world space for instanced trees, else in view space
varying float vTerrainHeight;
varying float vRelativeHeight; // 0 at the bottom of the crown, 1 at its top
flat varying float vTreeId;
varying float vColorSeed;

const vec3 CENTER = vec3(0.0, 12.0, 0.0);

// Value noise that is smooth in x and y, but jumps from cell to cell in z.
float lumps(vec3 p) {
  vec3 cell = floor(p);
  vec2 blend = smoothstep(0.0, 1.0, fract(p.xy));
  float low = mix(cellHash(cell), cellHash(cell + vec3(1.0, 0.0, 0.0)), blend.x);
  float high = mix(cellHash(cell + vec3(0.0, 1.0, 0.0)), cellHash(cell + vec3(1.0, 1.0, 0.0)), blend.x);
  return mix(low, high, blend.y);
}

vec3 crownStretch(float id) {
  float kind = sineHash(57.0 * id);
  vec3 r = vec3(sineHash(37.0 * id), sineHash(73.0 * id), sineHash(41.0 * id));
  if (kind <= 0.25) return vec3(0.5, 1.2, 0.5) + vec3(0.3, 0.6, 0.3) * r; // tall and narrow
  if (kind <= 0.5) return vec3(1.0, 0.5, 1.0) + vec3(0.5, 0.3, 0.5) * r; // wide and flat
  if (kind <= 0.75) return vec3(0.6, 0.7, 1.0) + vec3(0.8, 0.5, 0.4) * r; // oval
  return vec3(0.7, 0.6, 0.7) + vec3(0.6, 0.8, 0.6) * r; // irregular
}

void main() {
  #ifdef USE_INSTANCING
  mat4 toWorld = modelMatrix * instanceMatrix;
  #else
  mat4 toWorld = modelMatrix;
  #endif
  float id = cellHash(floor(0.1 * toWorld[3].xz));

  vec3 outward = normalize(position - CENTER);
  vec3 q = position + 100.0 * id;
  vec3 coarse = q * (0.15 + 0.1 * id);
  vec3 fine = q * 0.35;
  float bulge = 0.6 * 3.0 * (lumps(coarse) - 0.5) + 0.4 * 1.2 * (cellHash(floor(fine)) - 0.5);
  vec3 crown = position + outward * bulge * (0.8 + 0.4 * id);
  vec2 lopsided = vec2(sineHash(13.0 * id + 0.5 * position.y), sineHash(29.0 * id + 0.5 * position.y)) - 0.5;
  crown.xz += 0.4 * lopsided * (1.0 - abs(outward.y));
  crown = CENTER + (crown - CENTER) * crownStretch(id);
  // Flattens the underside of the crown.
  crown.y = mix(0.3 * position.y + 9.0, crown.y, smoothstep(8.0, 10.0, position.y));

  vTreeId = id;
  vRelativeHeight = clamp((crown.y - 8.0) / 9.0, 0.0, 1.0);
  vColorSeed = cellHash(floor(coarse) + floor(fine));

  #ifdef USE_INSTANCING
  vec3 leaves = vec3(sineHash(q.x), sineHash(q.y), sineHash(q.z)) - 0.5;
  vNormal = normalize(normalize(mat3(toWorld) * outward) + 0.3 * leaves);
  #else
  vNormal = normalize(normalMatrix * outward);
  #endif

  vec3 world = (toWorld * vec4(crown, 1.0)).xyz;
  vTerrainHeight = terrainHeightAt(world.xz);
  world.y += vTerrainHeight;
  vWorldPosition = world;
  float wind = windAt(world);
  world.xz += wind * vec2(0.15 + 0.6 * vRelativeHeight, 0.4);
  gl_Position = projectionMatrix * viewMatrix * vec4(world, 1.0);
}
