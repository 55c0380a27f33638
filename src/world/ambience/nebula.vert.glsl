varying vec3 vDirection;

void main() {
  vDirection = position; // the dome moves with the camera and never turns
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}
