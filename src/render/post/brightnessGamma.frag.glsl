uniform sampler2D tDiffuse;
uniform float brightness;
uniform float gamma;
varying vec2 vUv;

void main() {
  vec4 color = texture2D(tDiffuse, vUv);
  gl_FragColor = vec4(pow(color.rgb * brightness, vec3(gamma)), color.a);
}
