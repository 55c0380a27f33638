uniform float tailSpeedFactor;
varying vec3 featherPosition;

// Fanned out at rest, narrow at speed. The bird as modelled: its tail points along -z.
vec3 shapeTail(vec3 position) {
  float towardsTip = smoothstep(5.0, 13.0, -position.z);
  position.x *= mix(1.0, mix(1.2, 0.7, tailSpeedFactor), towardsTip);
  return position;
}
