uniform vec3 color;
uniform float opacity;

varying vec2 vUv;

void main() {
  float away = 2.0 * distance(vUv, vec2(0.5));
  gl_FragColor = vec4(color, exp(-3.0 * away * away) * opacity);
}
