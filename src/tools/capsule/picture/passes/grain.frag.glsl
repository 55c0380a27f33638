uniform sampler2D tDiffuse;
uniform float time; // seconds
uniform float filmGrainIntensity;

varying vec2 vUv;

float hash(vec2 p) {
  return fract(sin(dot(p, vec2(12.9898, 78.233))) * 43758.5453);
}

void main() {
  vec4 color = texture2D(tDiffuse, vUv);
  gl_FragColor = vec4(color.rgb + (2.0 * hash(vUv + time) - 1.0) * filmGrainIntensity, color.a);
}
