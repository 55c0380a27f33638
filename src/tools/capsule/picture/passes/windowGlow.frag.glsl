uniform sampler2D tDiffuse;
uniform sampler2D tWindowBloom;
uniform sampler2D tForegroundMask;
uniform float windowBloomStrength;

varying vec2 vUv;

void main() {
  vec4 color = texture2D(tDiffuse, vUv);
  float open = 1.0 - texture2D(tForegroundMask, vUv).r; // no window shines through a bird
  gl_FragColor = vec4(color.rgb + texture2D(tWindowBloom, vUv).rgb * windowBloomStrength * open, color.a);
}
