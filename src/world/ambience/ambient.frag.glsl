#include <fog_pars_fragment>

uniform vec3 colorA;
uniform vec3 colorB;
uniform float colorMix;
uniform float baseOpacity;
uniform int shape;

varying vec2 vPlace;
varying float vFade;
varying float vShade;

#include <city/noise>

// Opacity of haze: long, torn wisps.
float haze() {
  vec2 p = vec2(2.0, 6.0) * vPlace + 100.0 * vShade;
  float wisps = smoothstep(0.3, 0.8, 0.65 * noise(p) + 0.35 * noise(2.7 * p));
  return wisps * (1.0 - smoothstep(0.0, 0.5, length(vPlace)));
}

float coverage() {
  if (shape == 0) return 1.0 - smoothstep(0.15, 0.5, length(vPlace * vec2(1.3, 0.9))); // leaf
  if (shape == 1) return 0.95 * (1.0 - smoothstep(0.05, 0.5, length(vPlace))); // flake
  if (shape == 2) return haze();
  return (1.0 - smoothstep(0.06, 0.18, abs(vPlace.x))) * (1.0 - smoothstep(0.3, 0.5, abs(vPlace.y))); // streak
}

void main() {
  float opacity = coverage() * vFade * baseOpacity;
  if (opacity < 0.003) discard;
  gl_FragColor = vec4(mix(colorA, colorB, mix(colorMix, vShade, 0.6)), opacity);
  #include <fog_fragment>
}
