// xyz: centre in the city's container. w: rotation of a name on the ground, or length of a sign's pole.
attribute vec4 place;
// xy: width and height in world units. z: index of the text strip. w: opacity.
attribute vec4 board;
// xy: width and height in pixels of the text strip. z: size of the letters in pixels. w: 1 for a discovered landmark.
attribute vec4 face;

varying vec2 vPixel;
varying float vViewDistance;
varying vec3 vFadePlace;
flat varying vec4 vBoard;
flat varying vec4 vFace;

const vec2 SIGN_TILT = vec2(cos(-0.15), sin(-0.15));

void main() {
  vec3 middle = (modelMatrix * vec4(place.xyz, 1.0)).xyz;
  #ifdef ON_GROUND
    vec2 turn = vec2(cos(place.w), sin(place.w));
    vec3 along = vec3(turn.x, 0.0, -turn.y);
    vec3 up = vec3(-turn.y, 0.0, -turn.x);
  #else
    vec3 toEye = normalize(cameraPosition - middle);
    vec3 right = normalize(cross(vec3(0.0, 1.0, 0.0), toEye));
    vec3 up = cross(toEye, right);
    vec3 along = right * SIGN_TILT.x - toEye * SIGN_TILT.y;
  #endif
  vec2 corner = position.xy * board.xy;
  vec3 at = middle + along * corner.x + up * corner.y;
  #ifdef ON_GROUND
    vFadePlace = at;
  #else
    vFadePlace = middle;
  #endif
  vec4 seen = viewMatrix * vec4(at, 1.0);
  vPixel = position.xy * face.xy;
  vViewDistance = -seen.z;
  vBoard = board;
  vFace = face;
  gl_Position = projectionMatrix * seen;
}
