// Height of the ground above the flat city in metres; 0 without a heightmap.
#ifdef USE_HEIGHTMAP
uniform sampler2D heightmapTexture;
uniform vec4 heightmapBounds; // min x, max x, min z, max z, relative to the tile's centre
uniform vec2 tileOffset;
uniform float displacementIntensity;

float terrainHeightAt(vec2 world) {
  vec2 local = world - tileOffset;
  vec2 place = (local - heightmapBounds.xz) / (heightmapBounds.yw - heightmapBounds.xz);
  return texture2D(heightmapTexture, clamp(place, 0.0, 1.0)).r * displacementIntensity;
}
#else
float terrainHeightAt(vec2 world) {
  return 0.0;
}
#endif
