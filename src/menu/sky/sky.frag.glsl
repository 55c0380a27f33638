#include <common>
#include <dithering_pars_fragment>

// Colours in sRGB values, which are mixed before they are converted to linear ones.
uniform vec3 topColor;
uniform vec3 midColor;
uniform vec3 bottomColor;
uniform sampler2D painting; // sun and stars

varying vec2 vUv;

void main() {
  vec3 sky = vUv.y < 0.5 ? mix(bottomColor, midColor, 2.0 * vUv.y) : mix(midColor, topColor, 2.0 * vUv.y - 1.0);
  vec4 over = texture2D(painting, vUv);
  gl_FragColor = sRGBTransferEOTF(vec4(sky * (1.0 - over.a) + over.rgb, 1.0));
  #include <dithering_fragment>
}
