#include <fog_pars_fragment>

varying vec3 vColor;
varying float vClearness;

void main() {
  gl_FragColor = vec4(vColor, 1.0);
  #include <fog_fragment>
  gl_FragColor.rgb = mix(fogColor, gl_FragColor.rgb, vClearness);
}
