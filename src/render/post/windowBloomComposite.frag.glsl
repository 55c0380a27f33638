uniform sampler2D tDiffuse;
varying vec2 vUv;

void main() {
  vec4 color = texture2D(tDiffuse, vUv);
  gl_FragColor = vec4(color.rgb + windowGlow(vUv), color.a);
}
