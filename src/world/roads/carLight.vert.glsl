// A square of light that faces the viewer. `position` is a corner of it, and the side of the car on which it shines.
attribute vec4 place; // the car's, and how large its lights are
attribute vec3 heading; // with its speed, m/s

uniform float lightSize; // of a headlight, m
uniform float sinceStep; // since the places were right, s
uniform float size; // to that
uniform float ahead; // of the car's middle, m

varying vec2 vCorner;

void main() {
  vec3 light = place.xyz;
  light.xz += heading.xy * (ahead + heading.z * sinceStep) + vec2(-heading.y, heading.x) * 1.25 * position.z;
  vec4 middle = modelViewMatrix * vec4(light, 1.0);
  vCorner = position.xy;
  gl_Position = projectionMatrix * (middle + vec4(position.xy * lightSize * size * place.w, 0.0, 0.0));
}
