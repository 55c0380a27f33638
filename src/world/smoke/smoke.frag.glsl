#include <fog_pars_fragment>

varying vec2 vCorner;
varying float vOpacity;

void main() {
  float alpha = vOpacity * (1.0 - smoothstep(0.05, 0.5, length(vCorner)));
  if (alpha < 0.002) discard;
  gl_FragColor = vec4(0.75, 0.73, 0.71, alpha);
  #include <fog_fragment>
  // Thick fog makes smoke transparent. In the fog's colour alone it would be a dark spot before the glowing sky.
  gl_FragColor.a *= 1.0 - fogFactor * fogFactor;
}
