uniform float opacity;
uniform float maxRadius;
uniform vec3 fogColor;
varying vec2 vPlace;
varying vec2 vFromCamera;

void main() {
  float edge = 1.0 - smoothstep(0.0, 1.0, abs(vPlace.y));
  float tail = vPlace.x * vPlace.x;
  float head = 1.0 - 0.85 * smoothstep(0.82, 1.0, vPlace.x);
  float sky = 1.0 - smoothstep(0.8 * maxRadius, maxRadius, length(vFromCamera)); // fades at the edge of the sky
  gl_FragColor = vec4(min(fogColor + 0.32, 1.0), edge * tail * head * sky * opacity);
}
