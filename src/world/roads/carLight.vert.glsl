// Draws a light of a car as a square that faces the camera. `position`: xy is a corner of the square, z the side of the
// car.
#include <city/worldEdge>

attribute vec4 place; // xyz: position of the car at its start, w: time of the start, s
attribute vec4 heading; // xy: direction of the car, z: its speed in m/s, w: change of `fade.x` per second
attribute vec3 fade; // x: position along the road, 0 to 1, y: brightness, 0 to 1, z: its change per second

uniform float time; // s
uniform vec3 eye;
uniform float cullDistance; // m
uniform float fadeStartDistance; // share of the road over which lights grow at its ends
uniform float lightSize; // full width of a headlight, m
uniform float size; // factor on `lightSize`
uniform float ahead; // distance from the car's centre to the front, m

varying vec2 vCorner;

const float FADE_ZONE = 150.0; // width of the zone before `cullDistance` in which lights grow, m

void main() {
  float driven = time - place.w;
  vec3 car = place.xyz;
  car.xz += heading.xy * heading.z * driven;
  float along = fade.x + heading.w * driven;
  float atEnds = clamp(min(along, 1.0 - along) / fadeStartDistance, 0.0, 1.0);
  float atLimit = clamp((cullDistance - distance(car, eye)) / FADE_ZONE, 0.0, 1.0);
  float glow = clamp(fade.y + fade.z * driven, 0.0, 1.0);
  float clearness = clearnessAtEdge((modelMatrix * vec4(car, 1.0)).xyz, cameraPosition);
  bool isInside = all(lessThanEqual(worldEdgeMin, car.xz)) && all(lessThanEqual(car.xz, worldEdgeMax));
  float width = isInside ? lightSize * size * atEnds * atLimit * glow * clearness : 0.0;

  vec3 light = car;
  light.xz += heading.xy * ahead + vec2(-heading.y, heading.x) * 1.25 * position.z;
  vec4 middle = modelViewMatrix * vec4(light, 1.0);
  vCorner = position.xy;
  gl_Position = projectionMatrix * (middle + vec4(position.xy * width, 0.0, 0.0));
}
