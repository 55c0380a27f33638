import { ShaderChunk } from 'three'
import wingStroke from './wingStroke.glsl?raw'

/** For the vertex shader of any small pigeon: `#include <pigeons/wingStroke>`, then `beatWings(position, beat)`. */
Object.assign(ShaderChunk, { 'pigeons/wingStroke': wingStroke })

/** Of its uniforms. Lengths are those of the model. */
export const wingStrokeDefaults = {
  wingThreshold: 0.022,
  pivotOffset: 0.012,
  flapDirection: 1,
  downstrokeSharpness: 2,
  upstrokeSharpness: 2,
  upstrokeAmplitude: 1.4,
  downstrokeAmplitude: 0.9,
  secondaryBendAmount: 0,
  flickIntensity: 0.16,
  apexFlickIntensity: 0.12,
  tipAmplitudeBoost: 0.55,
  wingTMultiplier: 4,
  waveDelayMultiplier: 0.9,
  sweepIntensity: 0,
  twistIntensity: 0,
}
