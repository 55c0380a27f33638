// Seed of the noise, chosen so that there are veils on all sides of the sky.
const uint SKY = 3201u;

// Random gradient at a corner of the lattice.
vec3 cornerGradient(vec3 corner) {
  uvec3 q = uvec3(ivec3(corner)) * uvec3(1597334677u, 3812015801u, 2798796413u);
  uint n = (q.x ^ q.y ^ q.z ^ SKY) * 1597334677u;
  n ^= n >> 15;
  return normalize(vec3(uvec3(n, n >> 10, n >> 20) & 1023u) - 511.5);
}

// Simplex noise in three dimensions, -1 to 1. It blends the gradients at the four corners of the tetrahedron around a
// point.
float simplexNoise(vec3 p) {
  vec3 corner = floor(p + dot(p, vec3(1.0 / 3.0)));
  vec3 a = p - corner + dot(corner, vec3(1.0 / 6.0));
  vec3 larger = step(a.yzx, a.xyz);
  vec3 smaller = 1.0 - larger.zxy;
  vec3 second = min(larger, smaller);
  vec3 third = max(larger, smaller);
  vec3 b = a - second + 1.0 / 6.0;
  vec3 c = a - third + 1.0 / 3.0;
  vec3 d = a - 0.5;

  vec4 near = max(0.6 - vec4(dot(a, a), dot(b, b), dot(c, c), dot(d, d)), 0.0);
  near *= near;
  vec4 slopes = vec4(
    dot(a, cornerGradient(corner)),
    dot(b, cornerGradient(corner + second)),
    dot(c, cornerGradient(corner + third)),
    dot(d, cornerGradient(corner + 1.0))
  );
  return 42.0 * dot(near * near, slopes);
}
