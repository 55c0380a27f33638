uniform float opacity;
uniform vec3 fogColor;
varying float vTwinkle;

void main() {
  float fromCenter = length(gl_PointCoord - 0.5);
  float core = 1.0 - smoothstep(0.1, 0.3, fromCenter);
  float halo = 0.4 * (1.0 - smoothstep(0.0, 0.5, fromCenter));
  gl_FragColor = vec4(min(fogColor + 0.4, 1.0), max(core, halo) * vTwinkle * opacity);
}
