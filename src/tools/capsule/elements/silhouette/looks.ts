import { type Material, MeshPhongMaterial, MeshStandardMaterial, type Texture } from 'three'
import { Belongings } from '@/core/Belongings'
import type { CapsuleParams } from '../../params/capsuleParams'
import { RimLight } from '../rimLight/RimLight'
import { FeatherLight } from './FeatherLight'

/** How the posed bird appears. */
export interface Look {
  /** Makes a material for what wore another in its file. */
  dress(source: Material): Material
  refresh(): void
  dispose(): void
}

/** One colour, and light on its edges. */
export function createFlatLook(params: CapsuleParams): Look {
  const mine = new Belongings()
  const rimLight = new RimLight(params, 'rimLightIntensity')
  const materials: MeshPhongMaterial[] = []
  return {
    dress(source) {
      const material = mine.keep(new MeshPhongMaterial({ color: 'black', shininess: 0, ...outlineOf(source) }))
      rimLight.shineOn(material)
      materials.push(material)
      return material
    },
    refresh() {
      rimLight.updateRimLight()
      for (const { emissive } of materials) emissive.set(params.pigeonSilhouetteColor)
    },
    dispose: () => mine.dispose(),
  }
}

/** Its plumage, in lights of its own. Without the texture it has the colours of its file. */
export function createFeatherLook(params: CapsuleParams, feathers: Texture | null): Look {
  const mine = new Belongings()
  const light = new FeatherLight(params)
  const materials: MeshStandardMaterial[] = []
  return {
    dress(source) {
      const map = feathers ?? (source as MeshStandardMaterial).map
      const material = mine.keep(new MeshStandardMaterial({ map, ...outlineOf(source) }))
      light.shineOn(material)
      materials.push(material)
      return material
    },
    refresh() {
      light.updatePigeonSilhouetteLights()
      for (const material of materials) {
        material.color.set(params.pigeonSilhouetteBaseColor)
        material.emissive.set(params.pigeonSilhouetteEmissive)
        material.roughness = params.pigeonSilhouetteRoughness
        material.metalness = params.pigeonSilhouetteMetalness
      }
    },
    dispose: () => mine.dispose(),
  }
}

/** What a material says about where there is something, not about how it looks. */
function outlineOf(source: Material) {
  const { side, transparent, opacity, alphaTest } = source
  return { side, transparent, opacity, alphaTest, alphaMap: (source as MeshStandardMaterial).alphaMap }
}
