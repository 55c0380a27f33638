attribute vec3 pen; // side of the stroke (-1 inner, 1 outer), how far the hand strays outward, how hard it presses

uniform float thickness;
uniform float drawn; // how much of the hand shows, 0..1
uniform float viewHeight; // pixels

varying vec2 vPlace;
varying vec3 vStroke; // pixels: across the stroke from its middle, half its width, width of the shade around it

// Of the view's height: half a stroke, for anything finer is lost over a city, and the shade around it.
const float FINEST = 0.002;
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
