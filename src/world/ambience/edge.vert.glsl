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
  // The walls cover what stands in the last tenth of the way to them, as if they were that much nearer: it has melted into
  // the fog, but would still cut holes into the grid.
  gl_Position.z = (projectionMatrix * vec4(0.9 * mvPosition.xyz, 1.0)).z / 0.9;
  #include <fog_vertex>
}
