varying vec4 plumage;

void main() {
  gl_FragColor = plumage;
}
