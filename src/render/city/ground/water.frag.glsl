#include <city/air>

uniform vec3 skyColor;
uniform vec3 groundColor;

varying vec3 vNormal;
varying vec3 vWorldPosition;
varying float vTerrainHeight;

#ifdef OPEN_WATER
uniform float time;
uniform vec2 waveDir;

// Brightness of thin wave crests that move across the water, with gaps.
float windWave(vec2 world, vec2 dir, float freq, float speed) {
  float across = dot(world, vec2(-dir.y, dir.x));
  float along = dot(world, dir);
  along += sin(across * 0.013 + time * 0.30) * 26.0;
  along += sin(across * 0.032 - time * 0.18) * 11.0;
  float phase = along * freq;
  float wave = sin(phase - time * speed) * 0.5 + 0.5;
  float crest = smoothstep(1.0 - clamp(fwidth(wave) * 1.2, 0.00015, 0.0005), 1.0, wave);
  float streak = sin(across * 0.012 + along * 0.003 - time * 0.5) * 0.5 + 0.5;
  float resolved = 1.0 - smoothstep(0.30, 0.70, fwidth(phase));
  return crest * smoothstep(0.15, 0.70, streak) * resolved;
}
#endif

void main() {
  vec3 color = waterColor * mix(groundColor, skyColor, vNormal.y * 0.5 + 0.5);

  float grazing = pow(1.0 - max(facingEye(vNormal, vWorldPosition), 0.0), fresnelPower);
  color += vec3(0.15, 0.18, 0.20) * grazing * fresnelStrength;
  color = min(color, skyColor); // never brighter than the sky that it reflects

  #ifdef OPEN_WATER
  float near = 1.0 - smoothstep(waveFadeStart, waveFadeEnd, distance(cameraPosition, vWorldPosition));
  color += windWave(vWorldPosition.xz, normalize(waveDir), 0.022, 0.5) * 0.33 * near;
  #endif

  gl_FragColor = vec4(throughAir(color, vWorldPosition, vTerrainHeight), 1.0);
}
