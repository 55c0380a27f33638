uniform float radius;
uniform int contactMode; // 1 brightens, 0 darkens

float farther(float depth, vec2 texels) {
  return max(0.0, readDepth(texels) - depth);
}

// Shades points below which a surface begins that is farther away.
float shading(float depth) {
  float reach = clamp(radius * 500.0 / depth, 1.0, 32.0);
  float contact = farther(depth, vec2(-0.707, -0.707) * reach) + farther(depth, vec2(-0.383, -0.924) * reach)
    + farther(depth, vec2(0.0, -1.0) * reach) + farther(depth, vec2(0.383, -0.924) * reach)
    + farther(depth, vec2(0.707, -0.707) * reach);
  contact = clamp(contact / (0.1 * depth + 0.001) / 5.0 * intensity * 2.0, 0.0, 1.0);
  return 1.0 + (contactMode == 1 ? 0.5 : -0.7) * contact;
}
