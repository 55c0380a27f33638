#include <fog_pars_fragment>

uniform float opacity;
uniform float maxVisibility;
varying vec2 vCells;
varying vec3 vFromEye;

// Brightness of the grid's lines and the glow around them. Where lines are thinner than a pixel, it is their mean.
float shine(float place) {
  float pixel = fwidth(place);
  float aside = abs(fract(place + 0.5) - 0.5);
  float line = 1.0 - smoothstep(0.0, 0.06 + pixel, aside);
  float glow = exp(-8.0 * aside);
  return mix(0.7 * line + 0.35 * glow, 0.12, smoothstep(0.2, 0.6, pixel));
}

void main() {
  float near = 1.0 - smoothstep(0.5 * maxVisibility, maxVisibility, length(vFromEye));
  if (near < 0.01) discard;
  float light = max(shine(vCells.x), shine(vCells.y)) * near * opacity;
  float air = exp(-fogDensity * fogDensity * vFogDepth * vFogDepth);
  gl_FragColor = vec4(vec3(0.1, 0.9, 1.0) * light * air, 1.0);
}
