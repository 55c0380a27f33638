#include <city/air>

uniform sampler2D noiseTexture;
uniform vec3 skyColor;
uniform vec3 groundColor;

varying vec3 vWorldPosition;
varying vec3 vNormal;
varying float vRelativeHeight;

void main() {
  vec3 p = vWorldPosition;
  float grain = 0.5 + 0.5 * sin(2.0 * p.y + 0.5 * p.x);
  float fineGrain = 0.7 + 0.3 * sin(8.0 * p.y + 2.0 * p.z);
  float noise = texture2D(noiseTexture, 0.1 * p.xz).r;
  float detail = texture2D(noiseTexture, 0.3 * p.xy).r;

  vec3 color = mix(barkColor, barkHighlight, 0.4 * grain + 0.3 * noise) * mix(0.85, 1.15, fineGrain * detail);
  color *= 1.0 + 0.06 * vRelativeHeight;
  color *= mix(0.7 * groundColor, 0.9 * skyColor, 0.5 + 0.5 * vNormal.y);
  color *= 0.7 + 0.3 * max(dot(vNormal, normalize(vec3(0.4, 0.8, 0.3))), 0.0);
  gl_FragColor = vec4(throughAir(color, p, 0.0), 1.0);
}
