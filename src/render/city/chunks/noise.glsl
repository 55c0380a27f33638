#include <city/hash>

// Value noise between 0 and 1, with one random value per unit.
float noise(vec2 p) {
  vec2 cell = floor(p);
  vec2 way = smoothstep(0.0, 1.0, fract(p));
  vec2 low = vec2(cellHash(cell), cellHash(cell + vec2(1.0, 0.0)));
  vec2 high = vec2(cellHash(cell + vec2(0.0, 1.0)), cellHash(cell + 1.0));
  vec2 sides = mix(low, high, way.y);
  return mix(sides.x, sides.y, way.x);
}
