attribute vec2 traits; // x: shade of gold, y: glow

varying vec3 vNormal;
varying vec3 vToViewer;
varying vec2 vTraits;

void main() {
  mat4 seed = modelMatrix * instanceMatrix;
  vec4 place = seed * vec4(position, 1.0);
  vNormal = mat3(seed) * (normal / vec3(dot(seed[0].xyz, seed[0].xyz), dot(seed[1].xyz, seed[1].xyz), dot(seed[2].xyz, seed[2].xyz)));
  vToViewer = cameraPosition - place.xyz;
  vTraits = traits;
  gl_Position = projectionMatrix * viewMatrix * place;
}
