import { Color } from 'three'
import distanceFade from '../../picture/distanceFade.glsl?raw'
import posterAir from './air.glsl?raw'

/** GLSL functions for fog and distance fade, to be placed before a shader's own code. */
export const airGlsl = distanceFade + posterAir

/** Uniforms for the light from above and below on the ground and its trees. */
export const skyLight = {
  skyColor: { value: new Color(0.55, 0.7, 0.88) },
  groundColor: { value: new Color(0.85, 0.78, 0.65) },
}

export type Air = ReturnType<typeof createAir>

/** Uniforms for fog and distance fade. Numbers and switches are set from parameters of the same names. */
export const createAir = () => ({
  fogEnabled: { value: false },
  fogColor: { value: new Color() },
  fogNear: { value: 0 },
  fogFar: { value: 0 },
  distanceFadeStrength: { value: 0 },
  distanceFadeNear: { value: 0 },
  distanceFadeFar: { value: 0 },
  distanceFadePower: { value: 0 },
  distanceFadeReverse: { value: false },
})
