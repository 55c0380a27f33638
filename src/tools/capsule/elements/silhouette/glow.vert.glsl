uniform float depth;

varying vec2 vUv;

void main() {
  vUv = uv;
  vec4 place = modelMatrix * vec4(position, 1.0);
  gl_Position = projectionMatrix * viewMatrix * place;
  // The halo gets the depth of the bird's back. Otherwise it would cover the half of the bird that is behind it.
  vec4 back = projectionMatrix * viewMatrix * (place - vec4(0.0, 0.0, depth, 0.0));
  gl_Position.z = back.z / back.w * gl_Position.w;
}
