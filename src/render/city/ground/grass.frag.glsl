#include <city/air>
#include <city/foliage>
#include <city/groundShadow>

uniform sampler2D noiseTexture;
uniform vec3 skyColor;
uniform vec3 groundColor;

varying vec3 vNormal;
varying vec3 vWorldPosition;
varying float vTerrainHeight;

void main() {
  vec2 world = vWorldPosition.xz;
  float noise = texture2D(noiseTexture, world * 0.003).r;
  vec3 color = grassColor * mix(1.0 - noiseStrength, 1.0 + noiseStrength, noise);

  float facing = max(facingEye(vNormal, vWorldPosition), 0.0);
  float grazing = (1.0 - facing) * (1.0 - facing);
  color *= 1.0 - grazing * fresnelDarken;
  color.r += (1.0 - grazing) * warmth * 0.5;
  color.b += grazing * warmth * 0.3;

  color *= mix(groundColor, skyColor, vNormal.y * 0.5 + 0.5);
  color += skyColor * grazing * rimStrength;
  color = underBuildings(foliage(color, world), world);
  gl_FragColor = vec4(throughAir(color, vWorldPosition, vTerrainHeight), 1.0);
}
