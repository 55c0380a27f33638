varying float vOpacity;

void main() {
  gl_FragColor = vec4(vec3(0.0), vOpacity);
}
