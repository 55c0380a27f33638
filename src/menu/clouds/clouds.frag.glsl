#include <fog_pars_fragment>

uniform sampler2D puffs;

varying vec2 vUv;
varying vec4 vPaint;

void main() {
  gl_FragColor = texture2D(puffs, vUv) * vPaint;
  #include <fog_fragment>
}
