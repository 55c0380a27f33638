// Draws a light of a car as a square that faces the camera. `position`: xy is a corner of the square, z the side of the
// car.
attribute vec4 place; // xyz: position of the car, w: share of the full size of its lights
attribute vec3 heading; // xy: direction of the car, z: its speed in m/s

uniform float lightSize; // full width of a headlight, m
uniform float sinceStep; // time since the cars were updated, s
uniform float size; // factor on `lightSize`
uniform float ahead; // distance from the car's centre to the front, m

varying vec2 vCorner;

void main() {
  vec3 light = place.xyz;
  light.xz += heading.xy * (ahead + heading.z * sinceStep) + vec2(-heading.y, heading.x) * 1.25 * position.z;
  vec4 middle = modelViewMatrix * vec4(light, 1.0);
  vCorner = position.xy;
  gl_Position = projectionMatrix * (middle + vec4(position.xy * lightSize * size * place.w, 0.0, 0.0));
}
