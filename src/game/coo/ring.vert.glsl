attribute vec3 pen; // side of the line (-1 inner, 1 outer), deviation outwards from the circle, factor of the width

uniform float thickness;
uniform float drawn; // shape of the ring: 0 a perfect circle, 1 as drawn by hand
uniform float viewHeight; // pixels

varying vec2 vPlace;
varying vec3 vStroke; // pixels: distance from the middle of the line, half its width, width of the shadow around it

// Least half width of a line, as a share of the view's height: a finer one can't be seen over a city.
const float FINEST = 0.002;
// Width of the shadow around a line, as a share of the view's height.
const float SHADE = 0.006;

void main() {
  vec2 outward = normalize(position.xy);
  vec2 middle = position.xy + outward * drawn * pen.y;
  vec4 seen = modelViewMatrix * vec4(middle, 0.0, 1.0);
  float pixels = length(modelMatrix[0].xyz) * projectionMatrix[1][1] * viewHeight * 0.5 / max(-seen.z, 1.0);

  float halfWidth = max(thickness * 0.5 * pixels, FINEST * viewHeight) * mix(1.0, pen.z, drawn);
  float shade = SHADE * viewHeight;
  float reach = halfWidth + shade;
  vPlace = position.xy;
  vStroke = vec3(pen.x * reach, halfWidth, shade);
  gl_Position = projectionMatrix * modelViewMatrix * vec4(middle + outward * pen.x * reach / pixels, 0.0, 1.0);
}
