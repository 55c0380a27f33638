import { Color } from 'three'
import distanceFade from '../../picture/distanceFade.glsl?raw'
import posterAir from './air.glsl?raw'

/** For the head of a shader. */
export const airGlsl = distanceFade + posterAir

/** What lights the ground, and the trees on it. */
export const skyLight = {
  skyColor: { value: new Color(0.55, 0.7, 0.88) },
  groundColor: { value: new Color(0.85, 0.78, 0.65) },
}

export type Air = ReturnType<typeof createAir>

/** Numbers and switches are read from parameters of the same names. */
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
