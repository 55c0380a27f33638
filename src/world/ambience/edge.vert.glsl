#include <fog_pars_vertex>

attribute vec2 cells;
varying vec2 vCells;
varying vec3 vFromEye;

void main() {
  vCells = cells;
  vec4 world = modelMatrix * vec4(position, 1.0);
  vFromEye = world.xyz - cameraPosition;
  vec4 mvPosition = viewMatrix * world;
  gl_Position = projectionMatrix * mvPosition;
  #include <fog_vertex>
}
