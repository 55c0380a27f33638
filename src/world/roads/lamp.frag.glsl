#include <fog_pars_fragment>

varying vec3 vColor;
varying vec3 vNormal;
varying float vEmissive;
varying float vClearness;

void main() {
  float light = 0.45 + 0.55 * max(dot(vNormal, normalize(vec3(0.4, 0.8, 0.3))), 0.0);
  gl_FragColor = vec4(vColor * mix(light, 1.35, vEmissive), 1.0);
  #include <fog_fragment>
  gl_FragColor.rgb = mix(fogColor, gl_FragColor.rgb, vClearness);
}
