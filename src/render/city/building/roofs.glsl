// Colours and patterns of roofs, and the vents, skylights and air conditioners on flat ones.
const int ROOF_CONCRETE = 0, ROOF_TILES = 1, ROOF_METAL = 2, ROOF_THATCH = 4, ROOF_GRASS = 5, ROOF_GLASS = 6, ROOF_TAR = 7;

struct Roof {
  int pattern;
  vec3 color;
  float cover; // 0 to 1: how much the roof's colour replaces that of the building
};

// The roof of a building whose map data names no material. Its colour blends with `tone`, its pattern doesn't.
Roof roofFromTone(float tone) {
  vec3 color = mix(roofConcreteColor, roofTilesColor, smoothstep(roofDistTilesStart, roofDistTilesEnd, tone));
  color = mix(color, roofMetalColor, smoothstep(roofDistMetalStart, roofDistMetalEnd, tone));
  color = mix(color, roofTarColor, smoothstep(roofDistTarStart, roofDistTarStart + 0.10, tone));
  int pattern = ROOF_CONCRETE;
  if (tone >= roofDistTilesStart && tone < roofDistTilesEnd) pattern = ROOF_TILES;
  if (tone >= roofDistMetalStart && tone < roofDistMetalEnd) pattern = ROOF_METAL;
  if (tone >= roofDistTarStart) pattern = ROOF_TAR;
  return Roof(pattern, color, 0.7);
}

Roof roofOf(float seed) {
  int code = codeOf(vBuildingRoof);
  if (code == 1) return Roof(ROOF_TILES, roofTilesColor, roofMix);
  if (code == 2) return Roof(ROOF_METAL, roofMetalColor, roofMix);
  if (code == 3) return Roof(ROOF_CONCRETE, roofConcreteColor, roofMix);
  if (code == 4) return Roof(ROOF_THATCH, roofThatchColor, roofMix);
  if (code == 5) return Roof(ROOF_GRASS, roofGrassColor, roofMix);
  if (code == 6) return Roof(ROOF_GLASS, roofGlassColor, roofMix);
  if (code == 7) return Roof(ROOF_TAR, roofTarColor, roofMix);
  return roofFromTone(fract(13.7 * seed));
}

float slabs(vec2 roof, vec2 pixel, float medium) {
  vec2 slab = roof * roofConcreteScale * vec2(roofConcreteAspect, 1.0);
  vec2 at = fract(slab);
  float width = max(roofConcreteScale * (roofConcreteAspect * pixel.x + pixel.y), 0.012);
  vec2 joint = 1.0 - smoothstep(vec2(0.008), vec2(0.008 + width), abs(at - 0.5));
  vec2 lit = smoothstep(0.0, 0.05, at) * (1.0 - smoothstep(0.05, 0.09, at));
  vec2 shaded = smoothstep(0.0, 0.05, 1.0 - at) * (1.0 - smoothstep(0.05, 0.09, 1.0 - at));
  float relief = 0.08 * max(lit.x, lit.y) - 0.07 * max(shaded.x, shaded.y) - 0.13 * max(joint.x, joint.y);
  return mix(0.88, 1.04, cellHash(floor(slab))) + relief * medium;
}

// Brightness of a tiled roof. Joints narrower than a pixel get fainter, and so do rows that are: sampled once for each
// pixel they would be black dots, which flicker in flight.
float tiles(vec2 roof, vec2 pixel, float medium) {
  vec2 scale = roofTileScale * vec2(roofTileAspect, 1.0);
  vec2 tile = roof * scale;
  vec2 pixelSize = pixel * scale;
  float row = floor(tile.y);
  tile.x += roofTileStagger * mod(row, 2.0);
  vec2 at = fract(tile);
  float tone = cellHash(vec2(floor(tile.x), row));
  float joint = max(0.06, pixelSize.x);
  float side = 1.0 - 0.06 / joint * (1.0 - smoothstep(0.0, joint, at.x) * smoothstep(0.0, joint, 1.0 - at.x));
  float value = (0.92 + (tone - 0.5) * roofTileVarAmt) * side;
  float overlap = 0.57 * smoothstep(0.72, 0.92, at.y) - 1.0 + smoothstep(0.0, 0.20, at.y);
  value += overlap * roofTileOverlapAmt * lineAt(pixelSize.y, 0.2, 0.7);
  if (tone >= 0.93) value -= 0.14;
  if (fract(11.7 * tone) >= 0.88) value += 0.06;
  return mix(0.87, value, medium);
}

// The component of `roof` that counts the panels of a metal roof. On slopes the seams between them run down.
float acrossPanels(vec2 roof) {
  return mix(roof.x, roof.y, vSurfaceUpness > 0.99 ? roofMetalDir : 0.0);
}

// Brightness of a metal roof: seven ribs on each panel, and between two panels a dark seam with a bright edge and a
// shadow. Ribs disappear when they are as narrow as a pixel; a seam narrower than a pixel gets fainter.
float standingSeams(vec2 roof, vec2 pixel) {
  float panel = acrossPanels(roof) * roofMetalScale;
  float pixelWidth = acrossPanels(pixel) * roofMetalScale;
  float ribs = sin(6.2832 * 7.0 * fract(panel)) * lineAt(7.0 * pixelWidth, 0.15, 0.35);
  float width = max(roofMetalSeamW, 2.0 * pixelWidth);
  float away = (fract(panel + 0.5) - 0.5) / width;
  float seam = 0.24 * lineAt(abs(away - 1.25), 0.0, 0.75) - 0.30 * lineAt(abs(away), 0.0, 0.5)
    - 0.10 * lineAt(abs(away - 3.5), 0.0, 1.5);
  seam *= roofMetalSeamW / width * lineAt(pixelWidth, 0.1, 0.2);
  float tone = (sineHash(floor(panel) * 127.1) - 0.5) * roofMetalPanelVar * lineAt(pixelWidth, 0.3, 1.0);
  return 0.94 + 0.07 * ribs + seam + tone;
}

float valueNoise(vec2 p) {
  vec2 cell = floor(p);
  vec2 at = fract(p);
  at *= at * (3.0 - 2.0 * at);
  float low = mix(hash2(cell), hash2(cell + vec2(1.0, 0.0)), at.x);
  float high = mix(hash2(cell + vec2(0.0, 1.0)), hash2(cell + vec2(1.0, 1.0)), at.x);
  return mix(low, high, at.y);
}

float thatch(vec2 roof, float seed, float fine, float medium) {
  float row = floor(0.8 * roof.y);
  float at = fract(0.8 * roof.y);
  float tone = sineHash(row * 91.7);
  float scallop = 0.14 + 0.08 * sin(4.2 * roof.x + 6.28 * tone);
  float straw = valueNoise(vec2(1.6 * roof.x, 1.3 * row) + 17.0 * seed) - 0.5;
  float relief = 0.12 * smoothstep(0.72, 0.94, at) - 0.26 * lineAt(at, 0.0, scallop + 0.16);
  return 0.93 + (tone - 0.5) * 0.16 + relief * medium + 0.20 * straw * fine;
}

float turf(vec2 roof) {
  float tone = sineHash(dot(floor(0.18 * roof), vec2(53.1, 217.7)));
  return 0.95 + (tone >= 0.88 ? 0.04 : 0.0) - (tone >= 0.96 ? 0.06 : 0.0);
}

float skylights(vec2 roof) {
  vec2 at = fract(0.2 * roof);
  vec2 pane = smoothstep(0.0, 0.04, at) * smoothstep(0.0, 0.04, 1.0 - at);
  return mix(0.72, 1.02, pane.x * pane.y);
}

float tar(vec2 roof, float medium) {
  vec2 cell = roof * roofTarPatchFreq;
  float tone = sineHash(dot(floor(cell), vec2(91.7, 241.3)));
  vec2 at = abs(fract(cell) - 0.5);
  float repaired = tone >= 0.89 && at.x <= 0.32 && at.y <= 0.24 ? 1.0 : 0.0;
  float stain = fract(9.7 * tone) >= 0.96 ? 0.25 : 0.0;
  return 0.92 + (stain - repaired) * roofTarRoughness * medium;
}

vec3 roofDetail(int pattern, vec2 roof, vec2 pixel, float seed) {
  float footprint = length(pixel);
  float fine = 1.0 - smoothstep(0.35, 1.2, footprint);
  float medium = 1.0 - smoothstep(1.2, 4.0, footprint);
  if (pattern == ROOF_TILES) return vec3(medium > 0.001 ? tiles(roof, pixel, medium) : 0.87);
  if (pattern == ROOF_METAL) return vec3(standingSeams(roof, pixel));
  if (pattern == ROOF_THATCH) return vec3(1.04, 1.0, 0.94) * thatch(roof, seed, fine, medium);
  if (pattern == ROOF_GRASS) return vec3(turf(roof));
  if (pattern == ROOF_GLASS) return vec3(1.0, 1.02, 1.06) * skylights(roof);
  if (pattern == ROOF_TAR) return vec3(medium > 0.001 ? tar(roof, medium) : 0.92);
  return vec3(slabs(roof, pixel, medium));
}

float grooves(int pattern, vec2 roof, vec3 sun) {
  if (pattern == ROOF_TILES) return lineAt(fract(roof.y * roofTileScale), 0.0, 0.18) * sun.y;
  if (pattern == ROOF_THATCH) return lineAt(fract(0.8 * roof.y), 0.0, 0.30) * sun.y;
  if (pattern == ROOF_METAL) return lineAt(fract(acrossPanels(roof) * roofMetalScale), 0.0, 0.05) * sun.x;
  if (pattern != ROOF_CONCRETE) return 0.0;
  vec2 joint = 1.0 - smoothstep(0.0, 0.035, abs(fract(roof * roofConcreteScale) - 0.5));
  return max(joint.x, joint.y) * 0.5 * (sun.x + sun.z);
}

// 1 inside a box, 0 outside, with edges of about one pixel.
float boxMask(vec2 at, vec2 halfSize, float inner, float outer) {
  vec2 edge = 1.0 - smoothstep(halfSize - inner, halfSize + outer, abs(at));
  return edge.x * edge.y;
}

// Masks for the two lines through `corner`: x is 1 where `at.x` equals `corner.x`, y is 1 where `at.y` equals
// `corner.y`.
vec2 edgesAt(vec2 at, vec2 corner) {
  return 1.0 - smoothstep(0.0, 0.02, abs(at - corner));
}

vec3 vent(vec3 color, vec2 at, vec2 halfSize, vec2 sun, float aa) {
  float box = boxMask(at, halfSize, aa, aa);
  float shadow = boxMask(at + 0.030 * sun, halfSize, 0.0, aa + 0.014);
  color = shade(color, 0.45, shadow * (1.0 - box) * 0.55);
  color = shade(color, 0.58, box * 0.8);
  vec2 toSun = edgesAt(at, halfSize * sign(sun));
  vec2 fromSun = edgesAt(at, -halfSize * sign(sun));
  color = shade(color, 1.5, 0.35 * box * max(toSun.x, toSun.y));
  return shade(color, 0.35, 0.3 * box * max(fromSun.x, fromSun.y));
}

vec3 skylight(vec3 color, vec2 at, vec2 halfSize, vec2 sun, float aa) {
  float box = boxMask(at, halfSize, aa, aa);
  float inner = boxMask(at, halfSize - 0.015, aa, aa);
  color = shade(color, 0.35, (box - inner) * 0.6);
  vec3 glass = mix(1.3 * roofGlassColor, 0.65 * skyColor, 0.5) * (1.0 + 1.6 * clamp(dot(at, sun), -0.12, 0.12));
  color = mix(color, glass, inner * 0.75);
  vec2 bars = 1.0 - smoothstep(0.008, 0.008 + aa, abs(at));
  return shade(color, 0.4, inner * max(bars.x, bars.y) * 0.45);
}

vec3 airConditioner(vec3 color, vec2 at, vec2 sun, float aa) {
  float radius = length(at);
  float base = lineAt(radius, 0.085 - aa, 0.085 + aa);
  float shadow = lineAt(length(at + 1.3 * 0.030 * sun), 0.085, 0.115);
  color = shade(color, 0.5, shadow * (1.0 - base) * 0.5);
  color = shade(color, 1.22, base * 0.85);
  float fan = smoothstep(0.032 - aa, 0.032 + aa, radius) * lineAt(radius, 0.06 - aa, 0.06 + aa);
  color = shade(color, 0.45, fan * 0.8);
  return shade(color, 1.35, lineAt(radius, 0.012, 0.018 + aa) * 0.8);
}

// Draws a vent, a skylight or an air conditioner in about one of six cells.
vec3 furniture(vec3 color, vec2 roof, vec2 pixel, float seed, vec3 sunward) {
  vec2 grid = roof * roofFurnitureScale + seed * vec2(100.0, 73.0);
  float aa = max(max(pixel.x, pixel.y) * roofFurnitureScale, 0.004);
  float fade = 1.0 - smoothstep(0.05, 0.16, aa);
  vec2 cell = floor(grid);
  float kind = cellHash(cell);
  if (fade <= 0.001 || kind < 0.82) return color;
  vec2 at = fract(grid) - 0.5;
  vec2 r = vec2(hash2(cell), hash3(cell));
  vec2 sun = normalize(sunward.xz + 0.0001);
  vec3 furnished = kind >= 0.92 ? vent(color, at, mix(vec2(0.06, 0.05), vec2(0.12, 0.10), r), sun, aa)
    : kind >= 0.87 ? skylight(color, at, mix(vec2(0.05, 0.06), vec2(0.10, 0.12), r.yx), sun, aa)
    : airConditioner(color, at, sun, aa);
  return mix(color, furnished, fade);
}

vec3 roofing(vec3 color, vec3 sun) {
  color *= 1.3 * mix(groundColor, skyColor, 0.5 + 0.5 * vNormal.y);
  float bend = fwidth(vSurfaceUpness);
  vec2 place = vUv * roofDetailScale;
  vec2 pixel = fwidth(place);

  float seed = vBuildingSeed;
  Roof roof = roofOf(seed);
  color = mix(color, roof.color, roof.cover);
  color *= 1.0 + 0.08 * (2.0 * fract(53.47 * seed) - 1.0);
  color *= roofDetail(roof.pattern, place, pixel, seed);
  color *= 1.0 + grooves(roof.pattern, place, sun) * roofGrooveStrength;
  color = shade(color, 0.56, 0.6 * smoothstep(0.02, 0.08, bend)); // darker where the slope changes
  bool level = roof.pattern == ROOF_CONCRETE || roof.pattern == ROOF_TAR || roof.pattern == ROOF_METAL;
  return level ? furniture(color, place, pixel, seed, sun) : color;
}
