#include <fog_pars_vertex>
#include <city/worldEdge>

attribute vec3 color;
attribute float emissive;

varying vec3 vColor;
varying vec3 vNormal;
varying float vEmissive;
varying float vClearness;

void main() {
  vColor = color;
  vEmissive = emissive;
  vNormal = normalize(normalMatrix * mat3(instanceMatrix) * normal);
  vClearness = clearnessAtEdge((modelMatrix * instanceMatrix[3]).xyz, cameraPosition);
  vec4 mvPosition = modelViewMatrix * instanceMatrix * vec4(position, 1.0);
  gl_Position = projectionMatrix * mvPosition;
  #include <fog_vertex>
}
