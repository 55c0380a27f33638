uniform float iriTime;
varying vec3 doveNormal;
varying vec3 doveWorldNormal;
varying vec3 featherPosition;

// Colour of the feathers: broad bands from violet to teal drift over the flanks, and the back stays white.
vec3 doveColor() {
  vec3 toEye = normalize(cameraPosition - featherPosition);
  float band = 0.5 + 0.5 * sin(dot(featherPosition, vec3(0.02, 0.015, 0.01)) + 0.01 * iriTime);
  vec3 tint = mix(vec3(0.55, 0.2, 0.7), vec3(0.15, 0.7, 0.6), band);
  float fresnel = 1.0 - abs(dot(normalize(doveWorldNormal), toEye));
  vec3 tinted = mix(vec3(1.0), tint, clamp(0.14 + 0.24 * fresnel, 0.0, 0.5));
  float back = smoothstep(0.15, 0.75, -doveNormal.z);
  float top = smoothstep(0.35, 0.85, doveNormal.y);
  return mix(tinted, vec3(1.0), clamp(max(0.82 * back, 0.56 * top), 0.0, 0.86));
}
