// Adds leafy patches to grass and ground, unless a pixel is too wide to show them.
uniform sampler2D clumpTexture;

vec3 foliage(vec3 color, vec2 world) {
  float fade = 1.0 - smoothstep(3.0, 17.0, length(fwidth(world)));
  if (fade <= 0.001) return color;
  vec3 daub = texture2D(clumpTexture, world / FOLIAGE_CLUMP_WORLD_SIZE).rgb * 2.0;
  return color * mix(vec3(1.0), daub, fade);
}
