#include <fog_pars_vertex>

uniform float time;
uniform float boxSize; // half the width of the box around the camera, m
uniform float ceilingY;
uniform float floorY;
uniform float swoopOffset;
uniform float fallSpeed;
uniform float driftAmt;
uniform float sizeBase;
uniform float stretch; // width of a particle relative to its height
uniform float quadsPerInstance;
uniform float closeness;

attribute vec4 seed; // random numbers: x for speed and colour, y for the height, zw for the position in the box

varying vec2 vPlace;
varying float vFade;
varying float vShade;

#include <city/hash>

void main() {
  // Each instance draws several particles. The later ones stay closer to the camera, to fill the air there.
  vec2 one = vec2(position.z, 10.0 * seed.x);
  float box = boxSize * pow(closeness, position.z / quadsPerInstance);

  // In a dive all particles rush upwards. Those that leave the box at the top come in again at the bottom.
  float height = ceilingY - floorY;
  float speed = fallSpeed * (0.7 + 0.6 * seed.x);
  float fallen = mod(time * speed + (seed.y + random(one)) * height - swoopOffset, height);

  float pace = time * (0.3 + 0.7 * seed.z);
  float phase = 6.2831853 * seed.w + position.z;
  vec2 sway = driftAmt * vec2(sin(pace + phase), cos(0.7 * pace + 1.3 * phase));
  vec2 start = 2.0 * (seed.zw + vec2(hash2(one), hash3(one))) * box;
  vec2 aside = mod(start + sway - cameraPosition.xz + box, 2.0 * box) - box;

  vec4 mvPosition = viewMatrix * vec4(cameraPosition.x + aside.x, ceilingY - fallen, cameraPosition.z + aside.y, 1.0);
  float pixel = max(-mvPosition.z, 0.0) / (320.0 * projectionMatrix[1][1]); // m, in a window 640 pixels high
  mvPosition.xy += position.xy * vec2(stretch, 1.0) * 0.5 * max(sizeBase * (0.6 + 0.8 * random(one.yx)), 1.5 * pixel);
  gl_Position = projectionMatrix * mvPosition;

  float way = fallen / height;
  vFade = smoothstep(0.0, 0.06, way) * (1.0 - smoothstep(0.85, 1.0, way));
  vFade *= 1.0 - smoothstep(0.7, 1.0, max(abs(aside.x), abs(aside.y)) / box);
  vShade = seed.x;
  vPlace = 0.5 * position.xy;
  #include <fog_vertex>
}
