uniform float radius;
uniform float bias;

// Share of a ring around the point that is nearer to the camera, 0 to 1.
float ringOcclusion(float depth) {
  float reach = clamp(radius * 500.0 / depth, 2.0, 64.0);
  float sum = 0.0;
  for (int i = 0; i < 8; i++) {
    float angle = float(i) * 0.785398;
    float nearer = depth - readDepth(vec2(cos(angle), sin(angle)) * reach);
    if (nearer >= bias * depth) sum += 1.0 - smoothstep(0.0, 0.5 * depth, abs(nearer));
  }
  return sum / 8.0;
}
