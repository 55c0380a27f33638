#include <fog_pars_fragment>

uniform sampler2DArray shapes;
varying vec2 vPlace;
varying vec2 vAside;
varying vec2 vTraits;

const vec3 TINTS[5] = vec3[5](
  vec3(0.9, 0.95, 1.0),
  vec3(1.0, 0.98, 0.95),
  vec3(0.95, 0.98, 1.0),
  vec3(1.0, 1.0, 0.98),
  vec3(0.92, 0.95, 1.0)
);

const float LAYERS = 8.0;
const float DEPTH = 14.0; // m, thickness of a cloud above and below its middle

float thickness(vec2 place) {
  return texture(shapes, vec3(place, vTraits.y)).r;
}

void main() {
  if (distance(vPlace, vec2(0.5)) > 0.38) discard;
  // Samples the cloud at several heights along the ray to the camera, so that its billows shift against each other when
  // the camera moves.
  float clear = 1.0;
  float light = 0.0;
  for (float i = 0.5; i < LAYERS; i++) {
    float height = 1.0 - 2.0 * i / LAYERS; // 1 on the side of the camera, -1 on the far side
    float dense = clamp(4.0 * (thickness(vPlace + vAside * height * DEPTH) - 0.26 - 0.45 * abs(height)), 0.0, 1.0);
    float seen = clear * (1.0 - exp(-1.3 * dense));
    light += seen * (0.95 + 0.15 * height);
    clear -= seen;
  }
  float cover = 1.0 - clear;
  if (cover < 0.01) discard;
  gl_FragColor = vec4(TINTS[int(vTraits.y + 0.5)] * light / cover, cover * vTraits.x);
  #include <fog_fragment>
}
