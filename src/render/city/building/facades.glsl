// Patterns of the walls: brick, glass, concrete, wood, stone, plaster and metal. Details are left out when they are
// smaller than a pixel.
float wallNoise(vec2 wall, float scale, float offset, float low, float high) {
  return mix(low, high, texture2D(noiseTexture, wall * scale + offset).r);
}

vec3 brickwork(vec3 color, vec2 wall, float fine, float medium) {
  if (medium <= 0.001) return color;
  vec2 brick = wall * brickUvScale * vec2(1.0, 3.0);
  float row = floor(brick.y);
  brick.x += 0.5 * mod(row, 2.0);
  float mortar = step(mortarX, fract(brick.x)) + step(mortarY, fract(brick.y));
  color = shade(color, 0.80, mortar * fine);
  float tone = cellHash(vec2(floor(brick.x), row));
  color *= 1.0 + ((tone - 0.5) * 0.12 - (tone >= 0.93 ? 0.14 : 0.0)) * medium;
  return color * (1.0 + (sineHash(row * 127.1) - 0.5) * 0.08 * medium);
}

vec3 masonry(vec3 color, vec2 meters, float fine, float medium) {
  if (medium <= 0.001) return color;
  float course = floor(meters.y);
  float rise = fract(meters.y);
  float block = meters.x / 1.6 + 0.5 * mod(course, 2.0);
  float joint = min(fract(block), 1.0 - fract(block)) * 1.6;
  color *= 1.0 + (0.9 * smoothstep(0.82, 0.95, rise) - seam(rise, 0.015, 0.06)) * stoneCourseStrength * fine;
  color *= 1.0 - 1.3 * stoneCourseStrength * lineAt(joint, 0.03, 0.12) * fine;
  return color * (1.0 + (cellHash(vec2(floor(block), course)) - 0.5) * 0.09 * medium);
}

vec3 panels(vec3 color, vec2 meters, float medium) {
  vec2 size = vec2(5.5, 6.0);
  vec2 panel = meters / size;
  vec2 at = fract(panel);
  vec2 joint = min(at, 1.0 - at) * size;
  float line = max(lineAt(joint.x, 0.04, 0.16), lineAt(joint.y, 0.04, 0.18));
  color *= 1.0 + (0.05 * smoothstep(0.90, 0.97, at.y) - 0.10 * line) * medium;
  return color * (1.0 + (hash2(floor(panel)) - 0.5) * 0.08);
}

vec3 planks(vec3 color, vec2 wall, vec2 meters, float fine, float medium) {
  float grain = 0.5 + 0.5 * sin(wall.x * woodGrainFreq + vBuildingSeed * woodGrainPhase);
  float factor = mix(woodGrainMin, woodGrainMax, grain);
  float plank = meters.x / 0.6;
  float at = fract(plank);
  factor *= 1.0 + (sineHash(floor(plank) * 127.1) - 0.5) * 0.12 * medium
    + (0.07 * smoothstep(0.78, 0.94, at) - 0.12 * lineAt(min(at, 1.0 - at) * 0.6, 0.03, 0.10)) * fine;
  return color * factor;
}

// Brightness of horizontal bands on a wall of concrete; other walls get the lower value.
float bands(float height, float frequency, float low, float high, bool concrete) {
  float band = smoothstep(0.45, 0.55, abs(fract(height * frequency + vBuildingSeed) - 0.5));
  return mix(low, high, concrete ? band : 0.0);
}

// Applies colour and pattern of the facade. `wall`: position along the wall and up, in metres times `baseUvScale`.
// `gradient`: 0 at the foot of the building, 1 at its top.
vec3 applyFacadeMaterial(vec3 color, vec2 wall, float height, float gradient) {
  float seed = vBuildingSeed;
  int code = facadeCode();
  vec2 meters = vec2(wall.x / max(baseUvScale, 0.0001), height);
  float pixel = fwidth(meters.x) + fwidth(meters.y);
  float fine = 1.0 - smoothstep(0.15, 0.6, pixel);
  float medium = 1.0 - smoothstep(0.6, 2.5, pixel);
  bool concrete = code == CONCRETE;
  bool mineral = code == STONE || code == PLASTER;

  if (code == BRICK) color = brickwork(color * brickTint, wall, fine, medium);
  else if (code == GLASS) color = mix(color, glassColor, glassMix);
  else if (concrete) color = panels(color * concreteTint, meters, medium);
  else if (code == WOOD) color = planks(color * woodTint, wall, meters, fine, medium);
  else if (code == STONE) color = masonry(color * stoneTint, meters, fine, medium);
  else if (code == PLASTER) color *= plasterTint;
  else color *= metalTint * (1.0 - 0.08 * seam(fract(meters.x / 1.8), 0.02 / 1.8, 0.10 / 1.8) * fine);

  color *= wallNoise(wall, baseNoiseScale, 0.7 * seed, baseNoiseMin, baseNoiseMax);
  if (code == BRICK) color *= wallNoise(wall, brickNoiseScale, 2.1 * seed, brickNoiseMin, brickNoiseMax);
  if (mineral) {
    color *= wallNoise(wall, plasterNoiseScale, seed, plasterNoiseMin, plasterNoiseMax);
    color *= wallNoise(wall, plasterBlotchScale, 1.1 * seed, plasterBlotchMin, plasterBlotchMax);
  }
  color *= bands(height, concreteBandFreq, concreteBandMin, concreteBandMax, concrete);
  if (code == STONE || concrete) {
    vec2 place = vWorldPosition.xz * edgeWearScale + seed * edgeWearHashScale;
    float wear = smoothstep(edgeWearMin, edgeWearMax, texture2D(noiseTexture, place).r);
    color = shade(color, edgeWearMix, wear * edgeWearStrength);
  }
  color *= bands(height, bandFreq, bandMin, bandMax, concrete);
  return color * mix(facadeHeightMin, facadeHeightMax, gradient);
}
