// Deforms a sphere (radius 5 m, centre 12 m above ground) into the crown of a tree. Its shape depends on the tree's
// position.
#include <city/hash>
#include <city/terrain>
#include <city/sway>

attribute vec2 foot; // x and z of the tree in a model of several trees
attribute vec3 later; // position of the vertex after the model has changed its shape, which it does in the distance
attribute vec2 span; // distances from the camera between which it changes
attribute vec3 look; // how smooth the crown is before and after that, and how much shade lies on its lower parts, 0 to 1

varying vec3 vWorldPosition;
varying vec3 vNormal; // in world space for instanced trees, else in view space
varying float vTerrainHeight;
varying float vRelativeHeight; // 0 at the bottom of the crown, 1 at its top, negative in the shade below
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
  vec3 place = (toWorld * vec4(foot.x, 0.0, foot.y, 1.0)).xyz;
  float id = cellHash(floor(0.1 * place.xz));

  float change = smoothstep(span.x, span.y, distance(cameraPosition, place));
  float even = mix(look.x, look.y, change);
  vec3 local = mix(position, later, change);
  local.xz -= foot;

  // Smooth crowns are flat, and bushes below them even more, so their surfaces face up rather than outward.
  float rise = even * (9.0 + 3.0 * max(8.0 - local.y, 0.0));
  vec3 outward = normalize(local - CENTER + vec3(0.0, rise, 0.0));
  vec3 q = local + 100.0 * id;
  vec3 coarse = q * (0.15 + 0.1 * id);
  vec3 fine = q * 0.35;
  float bulge = 0.6 * 3.0 * (lumps(coarse) - 0.5) + 0.4 * 1.2 * (cellHash(floor(fine)) - 0.5);
  vec3 crown = local + outward * bulge * (0.8 + 0.4 * id) * (1.0 - even);
  vec2 lopsided = vec2(sineHash(13.0 * id + 0.5 * local.y), sineHash(29.0 * id + 0.5 * local.y)) - 0.5;
  crown.xz += 0.4 * lopsided * (1.0 - abs(outward.y));
  crown = CENTER + (crown - CENTER) * mix(crownStretch(id), vec3(1.0), even);
  // Flattens the underside of the crown.
  crown.y = mix(0.3 * local.y + 9.0, crown.y, max(even, smoothstep(8.0, 10.0, local.y)));

  vTreeId = id;
  vRelativeHeight = clamp((crown.y - 8.0) / 9.0, -even, 1.0);
  vRelativeHeight -= look.z * (1.0 - vRelativeHeight);
  vColorSeed = mix(cellHash(floor(coarse) + floor(fine)), id, even);

  #ifdef USE_INSTANCING
  vec3 leaves = vec3(sineHash(q.x), sineHash(q.y), sineHash(q.z)) - 0.5;
  vNormal = normalize(normalize(mat3(toWorld) * outward) + 0.3 * (1.0 - even) * leaves);
  #else
  vNormal = normalize(normalMatrix * outward);
  #endif

  crown.xz += foot;
  vec3 world = (toWorld * vec4(crown, 1.0)).xyz;
  vTerrainHeight = terrainHeightAt(world.xz);
  world.y += vTerrainHeight;
  vWorldPosition = world;
  float wind = windAt(world);
  world.xz += wind * vec2(0.15 + 0.6 * max(vRelativeHeight, 0.0), 0.4);
  gl_Position = projectionMatrix * viewMatrix * vec4(world, 1.0);
}
