#include <fog_pars_fragment>

varying vec3 vColor;
varying vec3 vNormal;
varying float vHeight;

void main() {
  float light = 0.4 + 0.6 * max(dot(normalize(vNormal), normalize(vec3(0.4, 0.8, 0.3))), 0.0);
  vec3 color = mix(fogColor, vColor * light, smoothstep(0.0, 4.0, vHeight)); // its foot is lost in the haze on the water
  gl_FragColor = vec4(color, 1.0);
  #include <fog_fragment>
}
