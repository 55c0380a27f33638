uniform vec3 glowColor;
uniform float opacity;
uniform float falloff;

varying vec2 vUv;

void main() {
  float glow = pow(1.0 - smoothstep(0.0, 1.0, 2.0 * distance(vUv, vec2(0.5))), falloff);
  gl_FragColor = vec4(glowColor, glow * opacity);
}
