uniform float fadeStart;
uniform float fadeEnd;

varying vec2 vPlace;
varying float vStrength;

/** A square that faces the viewer. Its instance matrix only moves and scales. */
void main() {
  vec4 middle = viewMatrix * instanceMatrix[3];
  vPlace = position.xy;
  vStrength = 1.0 - smoothstep(fadeEnd, fadeStart, length(middle.xyz));
  gl_Position = projectionMatrix * (middle + vec4(position.xy * instanceMatrix[0].x, 0.0, 0.0));
}
