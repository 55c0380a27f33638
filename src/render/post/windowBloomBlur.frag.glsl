// Blurs in one direction. Samples at other depths count less, so most of the light stays on its wall.
uniform sampler2D tDiffuse;
uniform sampler2D tDepth;
uniform vec2 direction;
uniform vec2 texelSize;
uniform float radius; // texels
uniform float depthPhi;

varying vec2 vUv;

float depthWeight(float a, float b) {
  return mix(0.18, 1.0, exp(-abs(b - a) * depthPhi));
}

void main() {
  float depth = texture2D(tDepth, vUv).r;
  vec2 texel = direction * texelSize * max(radius, 0.0);
  vec4 sum = texture2D(tDiffuse, vUv) * 0.227027;
  float total = 0.227027;
  // A Gaussian blur over nine texels with five samples: each outer sample lies between two texels and gets their
  // weighted mean.
  for (int i = 0; i < 4; i++) {
    bool inner = i < 2;
    vec2 offset = texel * (inner ? 1.384615 : 3.230769);
    vec2 tap = i % 2 == 0 ? vUv + offset : vUv - offset;
    float weight = (inner ? 0.316216 : 0.070270) * depthWeight(depth, texture2D(tDepth, tap).r);
    sum += texture2D(tDiffuse, tap) * weight;
    total += weight;
  }
  gl_FragColor = sum / max(total, 0.00001);
}
