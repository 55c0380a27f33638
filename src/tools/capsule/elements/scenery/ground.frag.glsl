#include <city/noise>

uniform vec3 skyColor;
uniform vec3 groundColor;
uniform vec3 terrainColor1;
uniform vec3 terrainColor2;
uniform vec3 terrainColor3;
uniform float terrainPatchStrength;
uniform float terrainDetailStrength;

varying vec3 vWorld;
varying vec3 vNormal;

float mottled(float strength, float scale) {
  return mix(1.0 - strength, 1.0 + strength, noise(scale * vWorld.xz));
}

void main() {
  vec2 world = vWorld.xz;
  float biome = 0.5 * noise(0.0004 * world) + 0.35 * noise(0.0007 * world + 50.0) + 0.15 * noise(0.0012 * world + 30.0);
  vec3 color = mix(terrainColor2, terrainColor3, min(biome / 0.4, 1.0));
  color = mix(color, terrainColor1, max(biome - 0.6, 0.0) / 0.4);
  color *= mottled(terrainPatchStrength, 0.003) * mottled(terrainDetailStrength, 0.048);
  color *= mix(groundColor, skyColor, 0.5 + 0.5 * vNormal.y);
  gl_FragColor = vec4(throughAir(color, vWorld, 0.0), 1.0);
}
