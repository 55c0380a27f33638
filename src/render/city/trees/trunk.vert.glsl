// Bends a trunk in the wind. The model is 8 m tall before the instance's scale.
#include <city/sway>

varying vec3 vWorldPosition;
varying vec3 vNormal;
varying float vRelativeHeight;

void main() {
  #ifdef USE_INSTANCING
  mat4 toWorld = modelMatrix * instanceMatrix;
  vNormal = normalize(mat3(toWorld) * normal);
  #else
  mat4 toWorld = modelMatrix;
  vNormal = normalize(normalMatrix * normal);
  #endif
  vRelativeHeight = clamp(position.y / 8.0, 0.0, 1.0);

  vec3 world = (toWorld * vec4(position, 1.0)).xyz;
  float bend = 0.15 * vRelativeHeight * vRelativeHeight;
  world.xz += windAt(world) * bend * vec2(1.0, 0.6);
  vWorldPosition = world;
  gl_Position = projectionMatrix * viewMatrix * vec4(world, 1.0);
}
