#include <fog_pars_vertex>
#include <city/worldEdge>

// Places a puff of smoke. `position` is a corner of its square, `foot` the lower end of its plume.
attribute vec3 foot;
attribute vec4 puffData; // index in the plume, phase, speed, radius

uniform float time;

varying vec2 vCorner;
varying float vOpacity;

void main() {
  float rise = 96.0; // m
  float age = fract(time * (8.0 + 6.0 * puffData.z) / rise + puffData.y);
  float sway = 2.0 + 7.0 * age;
  float pace = (1.2 + 0.2 * puffData.x) * time;
  vec3 puff = foot + vec3(
    sin(0.6 * pace + 6.283 * puffData.y) * sway,
    age * rise,
    cos(0.4 * pace + 4.1 * puffData.y) * sway * 0.6
  );
  vCorner = position.xy;

  vec4 mvPosition = modelViewMatrix * vec4(puff, 1.0);
  vOpacity = 0.7 * (1.0 - age) * smoothstep(0.0, 0.08, age);
  vOpacity *= smoothstep(10.0, 90.0, -mvPosition.z); // transparent near the camera
  vOpacity *= clearnessAtEdge((modelMatrix * vec4(puff, 1.0)).xyz, cameraPosition);
  mvPosition.xy += position.xy * 2.0 * puffData.w * (1.0 + 2.0 * age);
  gl_Position = projectionMatrix * mvPosition;
  #include <fog_vertex>
}
