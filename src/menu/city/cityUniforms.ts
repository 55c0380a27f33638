/*
 * Holds the shader inputs that cities share and copies the scene's parameters into them.
 * `readCityParams` changes the existing values in place, so a material that holds these uniforms
 * needs no new ones, and it can run again whenever parameters change. Colours and differently
 * named parameters are assigned one by one, then a loop fills in the rest by name. `tipColor`
 * stays with the caller, which in `createCityscape` sets it in `update`.
 */
import { Color, Vector3 } from 'three'
import type { MenuParams } from '../params'

/** Uniforms for `facade.glsl` and for the light on the facades. */
export const createCityUniforms = () => ({
  heightMin: { value: 0 },
  heightMax: { value: 1 },
  bloomMode: { value: false },
  baseColor: { value: new Color() },
  tipColor: { value: new Color() },
  opacity: { value: 1 },
  gradientPower: { value: 1 },
  variation: { value: 0 },
  specularStrength: { value: 0 },
  rimStrength: { value: 0 },
  sunDir: { value: new Vector3() },
  skyTop: { value: new Color() },
  skyMid: { value: new Color() },
  skyBottom: { value: new Color() },
  windowWarmColor: { value: new Color() },
  windowsEnabled: { value: true },
  windowScale: { value: 0 },
  windowSize: { value: 0 },
  windowAspect: { value: 0 },
  windowOpacity: { value: 0 },
  windowShininess: { value: 0 },
  windowReflectivity: { value: 0 },
  windowCoverage: { value: 0 },
  windowWarmth: { value: 0 },
  windowWarmIntensity: { value: 0 },
})

type CityKey = Extract<keyof MenuParams, `cityscape${string}` | `sky${string}Color` | 'windowWarmColor'>

/**
 * Sets the uniforms from the parameters, except the colour of the tips. Numbers and switches come from the parameters
 * of the same name, also for uniforms that the caller has added.
 */
export function readCityParams(
  uniforms: ReturnType<typeof createCityUniforms>,
  params: Pick<MenuParams, CityKey>,
): void {
  uniforms.baseColor.value.set(params.cityscapeColor)
  uniforms.opacity.value = params.cityscapeOpacity
  uniforms.gradientPower.value = params.cityscapeGradientPower
  // A negative variation counts as 0.
  uniforms.variation.value = Math.max(0, params.cityscapeVariation)
  uniforms.specularStrength.value = params.cityscapeSpecular
  uniforms.rimStrength.value = params.cityscapeRim
  // Only the direction counts: (1, 0.8, -0.2) becomes about (0.77, 0.62, -0.15).
  uniforms.sunDir.value.set(params.cityscapeSunX, params.cityscapeSunY, params.cityscapeSunZ).normalize()
  uniforms.skyTop.value.set(params.skyTopColor)
  uniforms.skyMid.value.set(params.skyMidColor)
  uniforms.skyBottom.value.set(params.skyBottomColor)
  uniforms.windowWarmColor.value.set(params.windowWarmColor)
  // `windowScale` gets its 0.22 here. Colours are strings and fail the type check below, which is
  // why they are set above. `heightMin` and `heightMax` have no parameter of their name, so the
  // heights that `dressBuilding` measured survive.
  for (const [name, uniform] of Object.entries(uniforms)) {
    const own = (params as Record<string, unknown>)[name]
    if (typeof own === 'number' || typeof own === 'boolean') uniform.value = own
  }
}
