#include <fog_pars_vertex>

attribute vec4 form; // factors on width and height, depth, index of one of the four pictures
attribute vec4 place; // x, y, rotation in radians, size
attribute vec4 paint; // colour and opacity

varying vec2 vUv;
varying vec4 vPaint;

void main() {
  vec2 corner = position.xy * form.xy * place.w;
  float c = cos(place.z);
  float s = sin(place.z);
  vec2 at = place.xy + vec2(corner.x * c - corner.y * s, corner.x * s + corner.y * c);
  vec4 mvPosition = modelViewMatrix * vec4(at, form.z, 1.0);
  gl_Position = projectionMatrix * mvPosition;
  vUv = 0.5 * (uv + vec2(mod(form.w, 2.0), floor(0.5 * form.w)));
  vPaint = paint;
  #include <fog_vertex>
}
