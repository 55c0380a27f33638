#include <city/worldEdge>

uniform sampler2DArray strips;

varying vec2 vPixel;
varying float vViewDistance;
varying vec3 vFadePlace; // decides how much the label fades at the city's edge: signs fade as a whole
flat varying vec4 vBoard;
flat varying vec4 vFace;

/** Opacity of the text at a pixel of its strip. `pixel` counts from the strip's centre, y upwards. */
float sampleLetters(vec2 pixel) {
  if (abs(pixel.x) > 0.5 * STRIP_WIDTH || abs(pixel.y) > 0.5 * STRIP_HEIGHT - 0.5) return 0.0;
  float strip = floor(vBoard.z + 0.5);
  float layer = floor(strip / STACK);
  float row = strip - STACK * layer;
  vec2 uv = vec2(pixel.x / STRIP_WIDTH + 0.5, (row + 0.5 - pixel.y / STRIP_HEIGHT) / STACK);
  return texture(strips, vec3(uv, layer)).r;
}

/** Opacity of the text, averaged over a pixel of the screen, which may cover several pixels of the strip. */
float letters(vec2 pixel) {
  vec2 across = 0.25 * dFdx(vPixel);
  vec2 up = 0.25 * dFdy(vPixel);
  return 0.25 * (
    sampleLetters(pixel - across - 0.5 * up) +
    sampleLetters(pixel + across + 0.5 * up) +
    sampleLetters(pixel + 0.5 * across - up) +
    sampleLetters(pixel - 0.5 * across + up)
  );
}

/** Opacity of the whole label at this place. */
float boardOpacity() {
  return vBoard.w * clearnessAtEdge(vFadePlace, cameraPosition);
}

/** Colour of letters above their shadow. */
vec4 overShadow(vec3 color, float letter, float shadow) {
  float alpha = letter + shadow * (1.0 - letter);
  return vec4(color * letter / max(alpha, 0.001), alpha * boardOpacity());
}
