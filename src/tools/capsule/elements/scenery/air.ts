import { Color, Vector2 } from 'three'
import type { CapsuleParams } from '../../params/capsuleParams'

const FAR_OFF = 1e6

/** A poster's light and fog, as the shaders of the game's own ground and trees know them. */
export const createAir = () => ({
  skyColor: { value: new Color(0.55, 0.7, 0.88) },
  groundColor: { value: new Color(0.85, 0.78, 0.65) },
  fogColor: { value: new Color() },
  farFadeStart: { value: 0 },
  farFadeEnd: { value: 0 },
  // There is no other fog, and no end of the world
  fogDensity: { value: 0 },
  groundFogStrength: { value: 0 },
  groundFogHeight: { value: 1 },
  groundLevel: { value: 0 },
  worldEdgeMin: { value: new Vector2(-FAR_OFF, -FAR_OFF) },
  worldEdgeMax: { value: new Vector2(FAR_OFF, FAR_OFF) },
  edgeFadeWidth: { value: 1 },
})

export function refreshAir(air: ReturnType<typeof createAir>, { showFog, fogColor, fogNear, fogFar }: CapsuleParams) {
  air.fogColor.value.set(fogColor)
  air.farFadeStart.value = showFog ? fogNear : FAR_OFF
  air.farFadeEnd.value = fogFar
}
