uniform float edgeIntensity;

float shading(float depth) {
  vec4 d = diagonalDepths(radius * 64.0 / max(0.1 * depth, 1.0));
  float variation = dot(abs(d - dot(d, vec4(0.25))), vec4(1.0));
  float edge = smoothstep(0.0, 0.2 * depth, variation);
  return (1.0 - ringOcclusion(depth) * intensity) * (1.0 + edge * edgeIntensity);
}
