uniform sampler2D tInput;
uniform vec2 stride; // distance between two samples, in texture coordinates

varying vec2 vUv;

float tap(float steps) {
  return texture2D(tInput, vUv + steps * stride).r;
}

void main() {
  float white = 0.15 * (tap(-2.0) + tap(2.0)) + 0.22 * (tap(-1.0) + tap(1.0)) + 0.26 * tap(0.0);
  gl_FragColor = vec4(vec3(white), 1.0);
}
