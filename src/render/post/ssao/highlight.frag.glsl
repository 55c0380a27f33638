uniform float radius;

float shading(float depth) {
  vec4 d = diagonalDepths(radius / max(0.1 * depth, 1.0));
  float variation = dot(abs(d - d.yzwx), vec4(1.0));
  float edge = abs(depth - dot(d, vec4(0.25))) / (0.1 * depth + 0.001) + variation / (0.2 * depth + 0.001);
  return 1.0 + 0.5 * clamp(edge * intensity, 0.0, 1.0);
}
