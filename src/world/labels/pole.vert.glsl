#include <city/worldEdge>

attribute vec4 place;
attribute vec4 board;

varying float vOpacity;

void main() {
  float top = place.y - 0.25 * SIGN_HEIGHT;
  vec3 at = vec3(place.x + position.x, top + (position.y - 0.5) * place.w, place.z + position.z);
  vec4 seen = modelViewMatrix * vec4(at, 1.0);
  float clearness = clearnessAtEdge((modelMatrix * vec4(place.xyz, 1.0)).xyz, cameraPosition);
  vOpacity = 0.4 * board.w * clearness * smoothstep(30.0, 110.0, length(seen.xz)); // fades near the camera
  gl_Position = projectionMatrix * seen;
}
