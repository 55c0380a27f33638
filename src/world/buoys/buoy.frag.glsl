#include <fog_pars_fragment>

varying vec3 vColor;
varying vec3 vNormal;
varying float vHeight;
varying float vClearness;

void main() {
  float light = 0.4 + 0.6 * max(dot(normalize(vNormal), normalize(vec3(0.4, 0.8, 0.3))), 0.0);
  gl_FragColor = vec4(vColor * light, smoothstep(0.0, 2.0, vHeight)); // transparent at the foot, as if under water
  #include <fog_fragment>
  gl_FragColor.rgb = mix(fogColor, gl_FragColor.rgb, vClearness);
}
