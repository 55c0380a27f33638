uniform float tailSpeedFactor;
varying vec3 featherPosition;

// Widens the tail at low speed and narrows it at high speed. `fanned` and `narrow` are factors on the width of its tip.
// The tail of the model points along -z.
vec3 shapeTail(vec3 position, float fanned, float narrow) {
  float towardsTip = smoothstep(5.0, 13.0, -position.z);
  position.x *= mix(1.0, mix(fanned, narrow, tailSpeedFactor), towardsTip);
  return position;
}
