#include <pigeons/wingStroke>

uniform float time;
uniform float timeOffset;
uniform float flapSpeed;
uniform float flapAmount;
uniform float wingAsymmetry;
uniform float glideFactor;
uniform float glideOffset;
uniform float tailSpeedFactor;

varying vec3 vNormal;
varying vec3 vWorld;
varying float vWing;

void main() {
  WingBeat beat = WingBeat(
    time,
    timeOffset,
    flapSpeed,
    flapAmount,
    wingAsymmetry,
    glideFactor,
    glideOffset,
    tailSpeedFactor
  );
  vec4 world = modelMatrix * vec4(beatWings(position, beat), 1.0);
  gl_Position = projectionMatrix * viewMatrix * world;
  vNormal = normalize(normalMatrix * normal);
  vWorld = world.xyz;
  vWing = wingSpan(position.x);
}
