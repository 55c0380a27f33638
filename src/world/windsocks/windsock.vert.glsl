#include <common>
#include <fog_pars_vertex>
#include <city/worldEdge>

attribute vec3 color;
attribute float ring;

uniform float time;
uniform float size;
uniform float cullDistance;
uniform float windAngle; // direction in which the wind blows, in radians: 0 is south, a quarter turn is east
uniform float windStrength; // 0 to 1

varying vec3 vColor;
varying float vClearness;

mat3 pitch(float angle) {
  float c = cos(angle), s = sin(angle);
  return mat3(1.0, 0.0, 0.0, 0.0, c, s, 0.0, -s, c);
}

mat3 yaw(float angle) {
  float c = cos(angle), s = sin(angle);
  return mat3(c, 0.0, -s, 0.0, 1.0, 0.0, s, 0.0, c);
}

// Position of a vertex of the sock. Each segment is attached to the one before. The sock droops when the wind is weak,
// and its tail flutters most.
vec3 stringTogether(float phase) {
  float droop = (1.0 - windStrength) * PI / 2.2 / 5.0;
  mat3 turn = yaw(windAngle);
  vec3 joint = vec3(0.0, POLE_HEIGHT, 0.0);
  for (float i = 0.0; i < 5.0; i++) {
    float wave = 12.0 * time + phase + 0.5 * i;
    float flutter = 0.12 * windStrength * (0.3 + 0.14 * (i + 1.0));
    turn *= pitch(droop + sin(wave) * flutter) * yaw(sin(0.7 * wave + 1.2) * 0.4 * flutter);
    if (i == ring) break;
    joint += turn[2] * SEGMENT_LENGTH;
  }
  return joint + turn * vec3(position.xy, 0.0);
}

void main() {
  vec3 foot = (modelMatrix * instanceMatrix[3]).xyz;
  vec3 place = ring < 0.0 ? position : stringTogether(0.001 * (foot.x + foot.z));
  vColor = color;
  vClearness = clearnessAtEdge(foot, cameraPosition);
  vec4 mvPosition = viewMatrix * vec4(foot + size * place, 1.0);
  gl_Position = projectionMatrix * mvPosition;
  if (distance(foot.xz, cameraPosition.xz) > cullDistance) gl_Position = vec4(0.0, 0.0, 2.0, 1.0);
  #include <fog_vertex>
}
