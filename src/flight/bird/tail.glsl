uniform float tailSpeedFactor;
varying vec3 featherPosition;

// Fanned out at rest, narrow at speed: so many times as wide at its tip. As modelled, the tail points along -z.
vec3 shapeTail(vec3 position, float fanned, float narrow) {
  float towardsTip = smoothstep(5.0, 13.0, -position.z);
  position.x *= mix(1.0, mix(fanned, narrow, tailSpeedFactor), towardsTip);
  return position;
}
