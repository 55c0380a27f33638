uniform sampler2D tDiffuse;
uniform vec2 stride;

varying vec2 vUv;

void main() {
  vec4 sum = texture2D(tDiffuse, vUv) * 0.2252;
  sum += (texture2D(tDiffuse, vUv + stride) + texture2D(tDiffuse, vUv - stride)) * 0.1954;
  sum += (texture2D(tDiffuse, vUv + 2.0 * stride) + texture2D(tDiffuse, vUv - 2.0 * stride)) * 0.1218;
  sum += (texture2D(tDiffuse, vUv + 3.0 * stride) + texture2D(tDiffuse, vUv - 3.0 * stride)) * 0.054;
  sum += (texture2D(tDiffuse, vUv + 4.0 * stride) + texture2D(tDiffuse, vUv - 4.0 * stride)) * 0.0162;
  gl_FragColor = sum;
}
