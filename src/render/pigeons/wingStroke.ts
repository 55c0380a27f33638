import { ShaderChunk } from 'three'
import wingStroke from './wingStroke.glsl?raw'

/**
 * Registers GLSL code for vertex shaders of small pigeons: `#include <pigeons/wingStroke>`, then call
 * `beatWings(position, beat)`.
 */
Object.assign(ShaderChunk, { 'pigeons/wingStroke': wingStroke })

/** Default values for the uniforms of `pigeons/wingStroke`. Lengths are in units of the model. */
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
