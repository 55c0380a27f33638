uniform float tailSpeedFactor;
varying vec3 doveNormal;
varying vec3 doveWorldNormal;
varying vec3 dovePosition;

// Fanned out at rest, narrow at speed. As modelled, the tail points along -z.
vec3 shapeDoveTail(vec3 position) {
  float towardsTip = smoothstep(5.0, 13.0, -position.z);
  position.x *= mix(1.0, mix(1.3, 0.45, tailSpeedFactor), towardsTip);
  return position;
}
