float shading(float depth) {
  return clamp(1.0 - ringOcclusion(depth) * intensity, 0.0, 1.0);
}
