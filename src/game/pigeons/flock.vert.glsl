#include <pigeons/wingStroke>

uniform float time;
uniform float size;
uniform float glideFactor;
uniform float glideOffset;
uniform float fadeInStartDistance;
uniform float fadeInEndDistance;
uniform vec3 fogColor;

// By variant
uniform float flapSpeed[3];
uniform float flapAmount[3];
uniform float timeOffset[3];
uniform float wingAsymmetry[3];

// By look
uniform vec3 color[3];
uniform float blueTintAmount[3];
uniform vec3 emissiveColor[3];
uniform float emissiveIntensity[3];

attribute vec4 traits; // phase, haste, variant, look

varying vec4 plumage;

void main() {
  int variant = int(traits.z);
  int look = int(traits.w);
  float offset = timeOffset[variant] + traits.x;
  WingBeat beat = WingBeat(
    time,
    offset,
    flapSpeed[variant],
    flapAmount[variant],
    wingAsymmetry[variant],
    glideFactor,
    glideOffset,
    traits.y
  );
  vec4 world = modelMatrix * instanceMatrix * vec4(beatWings(position, beat) * size, 1.0);
  gl_Position = projectionMatrix * viewMatrix * world;

  vec2 hue = fract(sin(offset * vec2(127.1, 269.5)) * vec2(43758.5453, 28461.6));
  vec3 feathers = color[look] + 0.15 * fogColor + 0.03 * (vec3(hue, 0.5 * (hue.x + hue.y)) - 0.5);
  feathers = mix(feathers, vec3(0.2, 0.3, 0.8), blueTintAmount[look]);
  feathers += emissiveColor[look] * emissiveIntensity[look];
  float fade = smoothstep(fadeInEndDistance, fadeInStartDistance, distance(world.xyz, cameraPosition));
  plumage = vec4(feathers, 1.0 - fade);
}
