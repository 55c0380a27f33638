#include <fog_pars_fragment>

varying vec3 vColor;

void main() {
  gl_FragColor = vec4(vColor, 1.0);
  #include <fog_fragment>
}
