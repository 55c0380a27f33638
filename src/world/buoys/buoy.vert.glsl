#include <fog_pars_vertex>
#include <city/worldEdge>

attribute vec3 color;

uniform float time;

varying vec3 vColor;
varying vec3 vNormal;
varying float vHeight;
varying float vClearness;

void main() {
  vColor = color;
  vHeight = position.y;
  vNormal = normalize(normalMatrix * mat3(instanceMatrix) * normal);

  vec3 origin = (modelMatrix * instanceMatrix[3]).xyz;
  vClearness = clearnessAtEdge(origin, cameraPosition);
  float phase = 0.023 * origin.x + 0.031 * origin.z;
  vec3 afloat = position;
  afloat.y += 1.8 * sin(1.3 * time + phase) + 0.8 * sin(0.7 * time + 1.3 * phase);
  if (position.y == 0.0) afloat.y = min(afloat.y, -1.0); // the hull never leaves the water completely
  afloat.x += afloat.y * 0.04 * sin(0.9 * time + phase + 1.5);
  afloat.z += afloat.y * 0.04 * cos(0.8 * time + phase + 2.3);

  vec4 mvPosition = modelViewMatrix * instanceMatrix * vec4(afloat, 1.0);
  gl_Position = projectionMatrix * mvPosition;
  #include <fog_vertex>
}
