/*
 * Lights the poster with an ambient light, a main light that follows the parameters and a fixed,
 * weaker fill light.
 */
import { AmbientLight, DirectionalLight, Group } from 'three'
import type { Scenery } from '@/menu/scenery'
import type { CapsuleParams } from '../params/capsuleParams'

export function createLights(params: CapsuleParams): Scenery {
  const ambient = new AmbientLight(0x88aacc)
  const directional = new DirectionalLight(0xfffaf0)
  const fill = new DirectionalLight(0xffeedd, 0.5)
  fill.position.set(-5, 3, 2)
  // Three.js skips lights that share no layer with the camera, so a pass that draws a single layer
  // would otherwise be dark.
  for (const light of [ambient, directional, fill]) light.layers.enableAll()
  return {
    object: new Group().add(ambient, directional, fill),
    refresh() {
      ambient.intensity = params.ambientIntensity
      directional.intensity = params.directionalIntensity
      directional.position.set(params.directionalX, params.directionalY, params.directionalZ)
    },
    dispose() {},
  }
}
