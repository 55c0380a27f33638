attribute float buildingTop;

varying vec3 vPlace; // position in the tile, metres
varying vec3 vWorld;
varying vec3 vNormal; // normal in camera space
varying vec3 vFront; // normal in the tile
varying float vBuildingTop;

void main() {
  vec4 world = modelMatrix * vec4(position, 1.0);
  gl_Position = projectionMatrix * viewMatrix * world;
  vPlace = position;
  vWorld = world.xyz;
  vNormal = normalize(normalMatrix * normal);
  vFront = normal;
  vBuildingTop = buildingTop;
}
