// Vertex shader of roads, water, grass and terrain.
#include <city/terrain>

uniform float surfaceLift;

varying vec2 vUv;
varying vec3 vNormal; // in view space, since the colours are tuned to a light that follows the camera's pitch
varying vec3 vWorldPosition;
varying float vTerrainHeight;

void main() {
  vUv = uv;
  vNormal = normalize(normalMatrix * normal);
  vTerrainHeight = terrainHeightAt((modelMatrix * vec4(position, 1.0)).xz);
  vec4 lifted = vec4(position + vec3(0.0, vTerrainHeight + surfaceLift, 0.0), 1.0);
  vWorldPosition = (modelMatrix * lifted).xyz;
  gl_Position = projectionMatrix * modelViewMatrix * lifted;
}
