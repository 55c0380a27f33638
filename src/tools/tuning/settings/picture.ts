/*
 * Exposes what shapes the picture as a whole: fog, the two lights, the renderer's output and the
 * post-processing effects. Most rows pass straight through to the renderer or a manager. Light
 * intensities and dithering need state of their own, held in closures, because the scene stores
 * only the multiplied light and has no single dithering switch. Each function is therefore meant
 * to be called once per world, after the lights are in the scene.
 */
import type { AmbientLight, HemisphereLight, Mesh } from 'three'
import type { GameWorld } from '@/game/GameWorld'
import { type Accessor, at, follow, live } from '../records'

type GroundFog = Record<'groundFogStrength' | 'groundFogHeight' | 'groundLevel', Accessor<number>>

/** Settings of the fog and of the light on birds. `brightness` multiplies the intensity of both lights. */
export function air({ scene, fogManager }: GameWorld, groundFog: GroundFog) {
  // Both lights must already be in the scene, since their intensities are read right away. The
  // first light of each type is the one that is tuned.
  const ambient = scene.getObjectByProperty('isAmbientLight', true) as AmbientLight
  const sky = scene.getObjectByProperty('isHemisphereLight', true) as HemisphereLight
  // Remembers the intensities before brightness is applied. Without it, repeated changes would
  // multiply each other, and a brightness of 0 could not be undone.
  const base = { ambient: ambient.intensity, sky: sky.intensity, brightness: 1 }
  // Computes both lights afresh from the base. An ambient base of 0.5 with brightness 2 shines at
  // 1, while its row still reads 0.5. The sky has no row of its own and follows brightness alone.
  const shine = () => {
    ambient.intensity = base.ambient * base.brightness
    sky.intensity = base.sky * base.brightness
  }
  const lights = follow(() => base, shine)
  return live({
    fogDensity: [() => fogManager.getFogDensity(), (density: number) => fogManager.setFogDensity(density)],
    fogBrightness: [() => fogManager.getGamma(), (gamma: number) => fogManager.setGamma(gamma)],
    ambientIntensity: at(lights, 'ambient'),
    brightness: at(lights, 'brightness'),
    ...groundFog,
  })
}

export function output({ renderer, scene }: GameWorld) {
  let isDithered = false
  // Reaches the materials that are in the scene at the time of the switch.
  const dither = (on: boolean) => {
    if (on === isDithered) return // a change recompiles all shaders
    isDithered = on
    scene.traverse((mesh) => {
      // A mesh may have one material or an array of them, and flat() turns both into a list.
      // Objects without a material, such as groups and lights, give an empty one.
      for (const material of 'material' in mesh ? [(mesh as Mesh).material].flat() : []) {
        material.dithering = on
        // Dithering is compiled into the shader, so the flag alone would not change a material
        // that has already been drawn.
        material.needsUpdate = true
      }
    })
  }
  // The type arguments widen tone mapping from the constants of three.js to a plain number, which
  // is what a row supplies.
  return live({
    toneMapping: at<{ toneMapping: number }, 'toneMapping'>(renderer, 'toneMapping'),
    exposure: at(renderer, 'toneMappingExposure'),
    dithering: [() => isDithered, dither],
  })
}

/**
 * Values are read from the manager's fields but written through its setters, so if a setter
 * adjusts a value, the next read shows the adjusted one.
 */
export function postProcessing({ postProcessingManager: effects }: GameWorld) {
  return live({
    enabled: [() => effects.enabled, (on: boolean) => effects.setEnabled(on)],
    useGammaShader: [() => effects.useGammaShader, (on: boolean) => effects.setUseGammaShader(on)],
    resolutionScale: [() => effects.resolutionScale, (scale: number) => effects.setResolutionScale(scale)],
    brightness: [() => effects.brightness, (brightness: number) => effects.setBrightness(brightness)],
    gamma: [() => effects.gamma, (gamma: number) => effects.setGamma(gamma)],
    ssaoEnabled: [() => effects.ssaoEnabled, (on: boolean) => effects.setSSAOEnabled(on)],
    ssaoRadius: [() => effects.ssaoRadius, (radius: number) => effects.setSSAORadius(radius)],
    ssaoIntensity: [() => effects.ssaoIntensity, (intensity: number) => effects.setSSAOIntensity(intensity)],
    ssaoBlur: [() => effects.ssaoBlur, (on: boolean) => effects.setSSAOBlur(on)],
    ssaoHalfRes: [() => effects.ssaoHalfRes, (half: boolean) => effects.setSSAOHalfRes(half)],
    ssaoMode: [() => effects.ssaoMode, (mode: string) => effects.setSSAOMode(mode)],
    ssaoEdgeIntensity: [() => effects.ssaoEdgeIntensity, (strength: number) => effects.setSSAOEdgeIntensity(strength)],
    windowBloomEnabled: [() => effects.windowBloomEnabled, (on: boolean) => effects.setWindowBloomEnabled(on)],
    windowBloomStrength: [() => effects.windowBloomStrength, (value: number) => effects.setWindowBloomStrength(value)],
    windowBloomRadius: [() => effects.windowBloomRadius, (texels: number) => effects.setWindowBloomRadius(texels)],
    windowBloomIterations: [
      () => effects.windowBloomIterations,
      (count: number) => effects.setWindowBloomIterations(count),
    ],
    windowBloomScale: [() => effects.windowBloomScale, (scale: number) => effects.setWindowBloomScale(scale)],
    windowBloomDepthPhi: [() => effects.windowBloomDepthPhi, (phi: number) => effects.setWindowBloomDepthPhi(phi)],
  })
}
