uniform int edgeMode; // 1 brightens, 0 darkens
uniform int sampleCount;

float jump(float x, float y) {
  return abs(readDepth(vec2(-x, -y)) - readDepth(vec2(x, y)));
}

float shading(float depth) {
  float edge = sampleCount == 1 ? abs(depth - readDepth(vec2(1.0, 0.0))) : jump(1.0, 0.0);
  if (sampleCount > 2) edge += jump(0.0, 1.0);
  if (sampleCount == 8) edge += 0.707 * (jump(1.0, 1.0) + jump(1.0, -1.0));
  edge = clamp(edge / (0.1 * depth + 0.001) * intensity, 0.0, 1.0);
  return 1.0 + (edgeMode == 1 ? 0.5 : -0.5) * edge;
}
