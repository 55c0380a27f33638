#include <pigeons/wingStroke>

uniform float time;
uniform float size;
uniform float fadeInStartDistance;
uniform float fadeInEndDistance;
uniform vec3 fogColor;

// Uniforms by variant
uniform float flapSpeed[3];
uniform float flapAmount[3];
uniform float timeOffset[3];
uniform float wingAsymmetry[3];

// Uniforms by look
uniform vec3 color[3];
uniform float blueTintAmount[3];

attribute vec4 traits; // phase of the wing beat, speed (0 to 1), glide, 3 * look + variant

varying vec4 plumage;
varying vec3 fromEye;

void main() {
  int look = int(traits.w) / 3;
  int variant = int(traits.w) - 3 * look;
  float offset = timeOffset[variant] + traits.x;
  WingBeat beat = WingBeat(
    time,
    offset,
    flapSpeed[variant],
    flapAmount[variant],
    wingAsymmetry[variant],
    traits.z,
    traits.x,
    traits.y
  );
  vec4 world = modelMatrix * instanceMatrix * vec4(beatWings(position, beat) * size, 1.0);
  gl_Position = projectionMatrix * viewMatrix * world;
  fromEye = world.xyz - cameraPosition;

  vec2 hue = fract(sin(offset * vec2(127.1, 269.5)) * vec2(43758.5453, 28461.6));
  vec3 feathers = color[look] + 0.15 * fogColor + 0.03 * (vec3(hue, 0.5 * (hue.x + hue.y)) - 0.5);
  feathers = mix(feathers, vec3(0.2, 0.3, 0.8), blueTintAmount[look]);
  float fade = smoothstep(fadeInEndDistance, fadeInStartDistance, distance(world.xyz, cameraPosition));
  plumage = vec4(feathers, 1.0 - fade);
}
