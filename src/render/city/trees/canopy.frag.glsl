#include <city/air>

uniform vec3 skyColor;
uniform vec3 groundColor;

varying vec3 vWorldPosition;
varying vec3 vNormal;
varying float vTerrainHeight;
varying float vRelativeHeight;
flat varying float vTreeId;
varying float vColorSeed;

void main() {
  vec3 color = mix(baseColor, tipColor, 0.7 * max(vRelativeHeight, 0.0) + 0.3 * vColorSeed);
  color *= exp2(min(vRelativeHeight, 0.0)); // in the shade of other crowns
  color *= mix(1.0 - treeVariation, 1.0 + treeVariation, fract(11.7 * vTreeId));

  float lit = dot(vNormal, normalize(vec3(0.4, 0.8, 0.3)));
  color *= 0.6 + 0.4 * lit;
  color *= mix(0.9 * groundColor, skyColor, 0.5 + 0.5 * vNormal.y);

  float grazing = 1.0 - max(dot(vNormal, normalize(cameraPosition - vWorldPosition)), 0.0);
  color += skyColor * grazing * grazing * rimStrength;
  color += tipColor * max(0.0, -lit) * translucency; // sunlight through the leaves
  gl_FragColor = vec4(throughAir(color, vWorldPosition, vTerrainHeight), 1.0);
}
