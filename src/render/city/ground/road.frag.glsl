#include <city/hash>
#include <city/air>
#include <city/groundShadow>

uniform float time;
uniform sampler2D aoTexture;
uniform sampler2D noiseTexture;
uniform vec3 skyColor;
uniform vec3 groundColor;

varying vec2 vUv; // x along the carriageway, y across it from 0 to 1; (0, 0) on other paving
varying vec3 vNormal;
varying vec3 vWorldPosition;
varying float vTerrainHeight;

const vec3 PAINT = vec3(1.0);

// Opacity of a painted line. A line thinner than a pixel gets fainter, so that distant roads don't flicker.
float lineMask(float x, float center, float halfWidth, float blur) {
  float edge = max(blur, fwidth(x));
  float paint = 1.0 - smoothstep(halfWidth, halfWidth + edge, abs(x - center));
  return paint * (halfWidth + 0.5 * blur) / (halfWidth + 0.5 * edge);
}

// Spots of light on the road, one in each cell of a grid. They don't move, but pulse at different speeds.
vec3 createAnimatedHeadlights(vec2 world) {
  vec3 light = vec3(0.0);
  vec2 home = floor(world / headlightSpacing);
  for (int i = -1; i <= 1; i++) {
    for (int j = -1; j <= 1; j++) {
      vec2 cell = home + vec2(i, j);
      vec2 offset = vec2(random(cell), random(cell + vec2(1.0, 0.0))) - 0.5;
      float radius = mix(headlightSizeMin, headlightSizeMax, random(cell + vec2(2.0, 0.0)));
      float away = distance(world, (cell + 0.8 * offset) * headlightSpacing);
      if (away >= radius) continue;
      float falloff = (1.0 - away / radius) * (1.0 - away / radius);
      float strength = 0.2 + 0.8 * random(cell + vec2(3.0, 0.0));
      float speed = 1.0 + 3.0 * random(cell + vec2(4.0, 0.0));
      float pulse = 0.6 + 0.4 * sin(time * speed + 6.28 * random(cell + vec2(5.0, 0.0)));
      light += lightColor * mix(1.0, 1.2, random(cell + vec2(6.0, 0.0))) * falloff * strength * pulse;
    }
  }
  return light * 1.5 * headlightIntensity;
}

// Position along the road in metres, computed from how far the world position moves per unit of vUv.x, because tiles
// differ in that scale. The measured scale is noisy, more so with distance. So it is rounded to quarters of a power of
// two.
float distanceAlong(vec2 uvX, vec2 uvY, vec2 worldX, vec2 worldY) {
  float det = uvX.x * uvY.y - uvY.x * uvX.y;
  vec2 perUnit = abs(det) > 0.00001 ? (worldX * uvY.y - worldY * uvX.y) * 256.0 / det : vec2(1.0, 0.0);
  return vUv.x * exp2(round(4.0 * log2(max(1.0, length(perUnit)))) / 4.0);
}

void main() {
  vec2 world = vWorldPosition.xz;
  float along = distanceAlong(256.0 * dFdx(vUv), 256.0 * dFdy(vUv), dFdx(world), dFdy(world));
  bool carriageway = length(vUv) >= 0.01;
  vec2 place = carriageway ? vUv : 0.03 * world;

  float ao = texture2D(aoTexture, place * 2.0).r;
  float grain = texture2D(noiseTexture, place * roadNoiseScale).r;
  vec3 color = baseColor;
  color *= mix(1.0 - roadNoiseStrength, 1.0 + roadNoiseStrength, grain);
  color *= mix(1.0 - roadAoStrength, 1.0, ao);

  // Wide soft shadows like those of clouds, stretched along the direction of the sun.
  vec2 sun = normalize(vec2(0.82, 0.34));
  vec2 across = vec2(-sun.y, sun.x);
  float cloud = texture2D(noiseTexture, vec2(0.37 - 0.0016 * dot(world, sun), 0.19 + 0.0013 * dot(world, across))).r;
  color *= 1.0 - 0.08 * smoothstep(0.54, 0.78, cloud) * mix(0.88, 1.04, 1.0 - ao);

  if (carriageway) {
    float edge = smoothstep(0.0, roadEdgeDarkenWidth, min(vUv.y, 1.0 - vUv.y));
    color *= mix(1.0 - roadEdgeDarkenStrength, 1.0, edge);

    float lane = clamp(vUv.y, 0.0, 1.0);
    float dash = 1.0 - smoothstep(0.20, 0.42, abs(fract(along / 6.0) - 0.5));
    dash = mix(dash, 0.62, smoothstep(1.0, 3.0, fwidth(along)));
    color = mix(color, PAINT, lineMask(lane, 0.5, 0.03, 0.03) * dash * min(1.0, 3.5 * roadLaneMarkStrength));
    float sides = lineMask(lane, 0.08, 0.015, 0.02) + lineMask(lane, 0.92, 0.015, 0.02);
    color = mix(color, PAINT, clamp(sides, 0.0, 1.0) * min(1.0, 3.0 * roadLaneMarkStrength));

    color += createAnimatedHeadlights(world);
  }

  color *= mix(groundColor, skyColor, 0.5 + 0.5 * vNormal.y);
  color = underBuildings(color, world);
  gl_FragColor = vec4(throughAir(color, vWorldPosition, vTerrainHeight), 1.0);
}
