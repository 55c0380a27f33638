// Computes the noise of the veils for each vertex, not for each pixel: it is so smooth that the dome's vertices
// suffice.
uniform float uTime;
varying vec3 vDirection;
varying vec3 vVeils;

float veil(vec3 p) {
  return 0.5 * simplexNoise(p) + 0.24 * simplexNoise(2.1 * p) + 0.115 * simplexNoise(4.41 * p);
}

void main() {
  vDirection = normalize(position); // the dome moves with the camera and never turns
  float t = uTime * 0.01;
  vec3 p = 2.2 * vDirection;
  float w1 = simplexNoise(0.5 * p + vec3(0.08 * t, 0.0, 0.0));
  float w2 = simplexNoise(0.5 * p + vec3(0.0, 0.06 * t, 4.3));
  vec3 q = p + 0.3 * vec3(w1, w2, 0.7 * w1 - 0.3 * w2);
  vVeils = vec3(
    veil(q + vec3(0.2, 0.08, -0.14) * t),
    veil(1.1 * q + vec3(-0.12, 0.1, 0.0) * t + 8.0),
    simplexNoise(0.6 * vDirection + vec3(1.5, 0.3, 0.7))
  );
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}
