void main() {
  float size = vFace.z / 60.0;
  float letter = 0.7 * letters(vPixel);
  float shadow = 0.18 * letters(vPixel - vec2(1.5, -1.5) * size);
  gl_FragColor = overShadow(vec3(235.0, 230.0, 220.0) / 255.0, letter, shadow);
  if (gl_FragColor.a < 0.003) discard;
}
