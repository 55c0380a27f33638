// Pseudo-random numbers in [0, 1): the same input always gives the same number.
float sineHash(float x) {
  return fract(sin(x) * 43758.5453);
}

float cellHash(vec2 p) {
  return sineHash(dot(p, vec2(127.1, 311.7)));
}

float cellHash(vec3 p) {
  return sineHash(dot(p, vec3(127.1, 311.7, 74.7)));
}

float hash2(vec2 p) {
  return sineHash(dot(p, vec2(269.5, 183.3)));
}

float hash3(vec2 p) {
  return sineHash(dot(p, vec2(419.2, 371.9)));
}

float random(vec2 p) {
  return sineHash(dot(p, vec2(12.9898, 78.233)));
}
