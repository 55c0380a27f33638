// Fog and distance fade for everything in the city of a poster.
uniform bool fogEnabled;
uniform vec3 fogColor;
uniform float fogNear;
uniform float fogFar;

float fogHere() {
  return fogEnabled ? smoothstep(fogNear, fogFar, gl_FragCoord.z / gl_FragCoord.w) : 0.0;
}

vec3 fadeAway(vec3 color, vec3 world) {
  return mix(color, fogEnabled ? fogColor : vec3(0.0), distanceFade(world, cameraPosition));
}

// Called by shaders of the game, which also pass the height of hills. Posters have none.
vec3 throughAir(vec3 color, vec3 world, float terrainHeight) {
  return mix(fadeAway(color, world), fogColor, fogHere());
}
