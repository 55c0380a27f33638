varying vec4 plumage;
varying vec3 fromEye;

// Surfaces that face the sun are lighter, which makes the wing beat visible.
void main() {
  vec3 side = normalize(cross(dFdx(fromEye), dFdy(fromEye)));
  float sun = dot(side, vec3(0.42, 0.85, 0.32));
  gl_FragColor = vec4(plumage.rgb * (0.85 + 0.45 * sun), plumage.a);
}
