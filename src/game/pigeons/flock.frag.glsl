varying vec4 plumage;
varying vec3 fromEye;

// Wings that turn towards the sun are lighter than those in the shade: it shows their beat.
void main() {
  vec3 side = normalize(cross(dFdx(fromEye), dFdy(fromEye)));
  float sun = dot(side, vec3(0.42, 0.85, 0.32));
  gl_FragColor = vec4(plumage.rgb * (0.85 + 0.45 * sun), plumage.a);
}
