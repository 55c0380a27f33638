uniform float time;
uniform float windSpeed;
uniform float windStrength;

varying vec2 vUv;

// Two waves sway the tree. The higher a vertex is, the more it moves, up to a height of 10 units.
void main() {
  float looseness = max(clamp(0.1 * position.y, 0.0, 1.0), 0.5 * uv.y);
  float phase = 0.05 * (position.x + position.z);
  float slow = windStrength * sin(time * windSpeed + phase);
  float quick = 0.4 * windStrength * sin(1.4 * time * windSpeed + 2.0 * phase);
  vec3 at = position + vec3(slow + quick, 0.0, quick) * looseness;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(at, 1.0);
  vUv = uv;
}
