#include <city/air>
#include <city/foliage>
#include <city/groundShadow>

uniform sampler2D noiseTexture;
uniform vec3 skyColor;
uniform vec3 groundColor;

varying vec3 vNormal;
varying vec3 vWorldPosition;
varying float vTerrainHeight;

float noise(vec2 place) {
  return texture2D(noiseTexture, place).r;
}

void main() {
  vec2 world = vWorldPosition.xz;
  float biome = 0.5 * noise(world * biomeNoiseScale1)
    + 0.35 * noise(world * biomeNoiseScale2 + 0.5)
    + 0.15 * noise(world * biomeNoiseScale3 + 0.3);
  vec3 color = mix(terrainCoolGreen, terrainNeutralGreen, min(biome / 0.4, 1.0));
  color = mix(color, terrainWarmSage, max(biome - 0.6, 0.0) / 0.4);

  float contrast = 0.4 * patchStrength;
  color *= mix(1.0 - contrast, 1.0 + contrast, noise(world * patchNoiseScale));
  color *= mix(groundColor, skyColor, vNormal.y * 0.5 + 0.5);
  color = underBuildings(foliage(color, world), world);
  gl_FragColor = vec4(throughAir(color, vWorldPosition, vTerrainHeight), 1.0);
}
