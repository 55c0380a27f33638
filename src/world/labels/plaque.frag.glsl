// Draws the sign of a landmark. All sizes apply to letters of 56 pixels.
const vec3 BORDER = vec3(26.0) / 255.0;
const vec3 FACE = vec3(245.0, 240.0, 230.0) / 255.0;

vec4 picture = vec4(0.0);

void paint(vec3 color, float alpha) {
  float sum = alpha + picture.a * (1.0 - alpha);
  picture = vec4(mix(picture.rgb * picture.a, color, alpha) / max(sum, 0.001), sum);
}

/** 1 inside a rounded rectangle, 0 outside, with edges as wide as a pixel of the screen. */
float plate(vec2 at, vec2 halfSize, float radius, float pixel) {
  vec2 beyond = abs(at) - halfSize + radius;
  float distance = length(max(beyond, 0.0)) + min(max(beyond.x, beyond.y), 0.0) - radius;
  return clamp(0.5 - distance / pixel, 0.0, 1.0);
}

float lineTo(vec2 at, vec2 from, vec2 to) {
  vec2 line = to - from;
  return length(at - from - line * clamp(dot(at - from, line) / dot(line, line), 0.0, 1.0));
}

void main() {
  float size = 56.0 / vFace.z;
  vec2 at = vPixel * size;
  float pixel = max(length(fwidth(at)) * 0.7, 0.01);
  vec2 halfSize = vec2(0.5 * vFace.x * size - 35.0, 63.0);

  paint(vec3(0.0), 0.2 * plate(at - vec2(6.0, -6.0), halfSize, 20.0, pixel));
  paint(vec3(13.0) / 255.0, plate(at - vec2(3.0, -3.0), halfSize, 20.0, pixel));
  paint(BORDER, plate(at, halfSize, 20.0, pixel));
  paint(FACE, plate(at - vec2(-2.0, 2.0), halfSize - 6.0, 16.0, pixel));
  paint(vec3(0.0), letters(vPixel));
  if (vFace.w > 0.5) {
    vec2 tick = at - halfSize + 6.0;
    paint(BORDER, clamp(0.5 + (29.0 - length(tick)) / pixel, 0.0, 1.0));
    paint(vec3(1.0), clamp(0.5 + (24.0 - length(tick)) / pixel, 0.0, 1.0));
    float stroke = min(lineTo(tick, vec2(-12.0, 0.0), vec2(-3.0, -11.0)), lineTo(tick, vec2(-3.0, -11.0), vec2(14.0, 10.0)));
    paint(BORDER, clamp(0.5 + (3.5 - stroke) / pixel, 0.0, 1.0));
  }
  float clear = smoothstep(30.0, 90.0, vViewDistance); // fades near the camera, so that it never fills the picture
  gl_FragColor = vec4(picture.rgb, picture.a * boardOpacity() * clear);
  if (gl_FragColor.a < 0.003) discard;
}
