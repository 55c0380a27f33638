#include <common>

uniform float opacity;
uniform float dashAmount; // 0 draws a closed line
uniform float dashCount;
uniform float dashRatio;

varying vec2 vPlace;
varying vec2 vStroke;

void main() {
  float across = abs(vStroke.x);
  float halfWidth = vStroke.y;
  if (dashAmount > 0.001) {
    float along = (atan(vPlace.y, vPlace.x) / PI2 + 0.5) * dashCount;
    float dash = fract(along);
    float end = 1.0 - (1.0 - dashRatio) * dashAmount;
    float toEnd = min(dash, end - dash) / length(vec2(dFdx(along), dFdy(along))); // pixels, negative in a gap
    across = length(vec2(max(halfWidth - toEnd, 0.0), across)); // round ends
  }
  gl_FragColor = vec4(vec3(1.0), opacity * clamp(halfWidth + 0.5 - across, 0.0, 1.0));
}
