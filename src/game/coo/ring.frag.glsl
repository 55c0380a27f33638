#include <common>

uniform float opacity;
uniform float dashAmount; // 0 draws a closed line, 1 separate dashes
uniform float dashCount;
uniform float dashRatio;

varying vec2 vPlace;
varying vec3 vStroke;

void main() {
  float across = abs(vStroke.x);
  float halfWidth = vStroke.y;
  if (dashAmount > 0.001) {
    float along = (atan(vPlace.y, vPlace.x) / PI2 + 0.5) * dashCount;
    float dash = fract(along);
    float end = 1.0 - (1.0 - dashRatio) * dashAmount;
    float toEnd = min(dash, end - dash) / length(vec2(dFdx(along), dFdy(along))); // pixels to the nearer end of a dash
    across = length(vec2(max(halfWidth - toEnd, 0.0), across)); // rounds the ends of dashes
  }
  float chalk = clamp(halfWidth + 0.5 - across, 0.0, 1.0);
  float shade = clamp(1.0 - (across - halfWidth) / vStroke.z, 0.0, 1.0);
  float cover = max(chalk, 0.35 * shade * shade); // keeps white lines visible in white fog
  gl_FragColor = vec4(vec3(chalk / max(cover, 0.001)), opacity * cover);
}
