const float REACH = 90.0; // m to each side of the camera

uniform float time;
uniform vec3 drift;
uniform vec3 passing;
attribute vec4 seed;
varying vec3 vStreak; // x: across the streak, y: along it, z: opacity

#include <city/hash>

void main() {
  vec2 one = vec2(position.z, 10.0 * seed.w);
  float speed = 25.0 + 25.0 * fract(seed.w + random(one));
  vec3 start = 2.0 * REACH * (seed.xyz + vec3(hash2(one), hash3(one), random(one.yx)));
  vec3 place = start + drift - vec3(0.0, speed * time, 0.0);
  vec3 fromEye = mod(place - cameraPosition + REACH, 2.0 * REACH) - REACH;

  vec3 path = passing - vec3(0.0, speed, 0.0);
  float size = 0.4 + 0.6 * random(one);
  float reach = size * (1.8 + 1.2 * min(length(path) / 25.0, 2.0));
  vec3 along = mat3(viewMatrix) * normalize(path);
  vec3 point = mat3(viewMatrix) * fromEye + along * reach * position.y;
  // Streaks are never much thinner than a pixel.
  float halfWidth = max(0.032 * size, 0.001 * length(fromEye)) * mix(0.5, 1.0, 0.5 + 0.5 * position.y);
  point += normalize(cross(along, point)) * halfWidth * position.x;
  gl_Position = projectionMatrix * vec4(point, 1.0);

  float distance = length(fromEye);
  vStreak = vec3(position.xy, smoothstep(4.0, 12.0, distance) * (1.0 - smoothstep(0.7 * REACH, REACH, distance)));
}
