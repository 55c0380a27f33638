uniform float radius;
uniform float bias;

// Occlusion of a point that lies behind the line between two opposite corners; 0 on a slanted plane.
float sampleOcclusion(float depth, vec2 corners, float reach) {
  float behind = depth - 2.0 * corners.x * corners.y / (corners.x + corners.y);
  return behind >= bias * max(0.1 * depth, 1.0) ? smoothstep(0.0, 1.0, reach / behind) : 0.0;
}

float shading(float depth) {
  float reach = radius / max(0.1 * depth, 1.0);
  vec4 corners = diagonalDepths(reach);
  float sum = sampleOcclusion(depth, corners.xw, reach) + sampleOcclusion(depth, corners.yz, reach);
  return max(0.0, 1.0 - 0.25 * sum * intensity);
}
