attribute float aAlong; // 0 at the old end, 1 at the aeroplane
attribute float aAcross; // -1 and 1 at the edges
varying vec2 vPlace;
varying vec2 vFromCamera;

void main() {
  vPlace = vec2(aAlong, aAcross);
  vFromCamera = position.xz;
  vec4 place = projectionMatrix * vec4(mat3(viewMatrix) * position, 1.0); // position relative to the camera
  gl_Position = place.xyww; // largest depth: behind all buildings
}
