#include <fog_pars_vertex>

attribute vec4 place; // xyz: position in the cloud layer, w: width in metres
attribute vec3 traits; // x: rotation, y: opacity, z: index of the shape
varying vec2 vPlace;
varying vec2 vAside;
varying vec2 vTraits;

void main() {
  float c = cos(traits.x);
  float s = sin(traits.x);
  mat2 turn = mat2(c, s, -s, c);
  vec3 world = (modelMatrix * vec4(place.xyz, 1.0)).xyz;
  world.xz += turn * position.xy * place.w;
  vPlace = position.xy + 0.5;
  vTraits = traits.yz;

  // Sideways movement of the ray to the camera for each metre of height, in texture coordinates.
  vec3 toEye = cameraPosition - world;
  vAside = toEye.xz / max(abs(toEye.y), 0.4 * length(toEye)) * turn / place.w;

  vec4 mvPosition = viewMatrix * vec4(world, 1.0);
  gl_Position = projectionMatrix * mvPosition;
  #include <fog_vertex>
}
