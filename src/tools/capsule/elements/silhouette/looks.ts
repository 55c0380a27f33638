import { type Material, MeshPhongMaterial, MeshStandardMaterial, type Texture } from 'three'
import { Belongings } from '@/core/Belongings'
import type { CapsuleParams } from '../../params/capsuleParams'
import { RimLight } from '../rimLight/RimLight'
import { FeatherLight } from './FeatherLight'

/** A look of the posed bird: its materials, and how they follow the parameters. */
export interface Look {
  /** Creates the material that replaces one from the model's file. */
  createMaterial(source: Material): Material
  refresh(): void
  dispose(): void
}

/** A look in one colour, with light on the edges. */
export function createFlatLook(params: CapsuleParams): Look {
  const disposables = new Belongings()
  const rimLight = new RimLight(params, 'rimLightIntensity')
  const materials: MeshPhongMaterial[] = []
  return {
    createMaterial(source) {
      const material = disposables.keep(new MeshPhongMaterial({ color: 'black', shininess: 0, ...outlineOf(source) }))
      rimLight.shineOn(material)
      materials.push(material)
      return material
    },
    refresh() {
      rimLight.updateRimLight()
      for (const { emissive } of materials) emissive.set(params.pigeonSilhouetteColor)
    },
    dispose: () => disposables.dispose(),
  }
}

/** A look with feathers and lights of its own. Without the texture it has the colours of the model's file. */
export function createFeatherLook(params: CapsuleParams, feathers: Texture | null): Look {
  const disposables = new Belongings()
  const light = new FeatherLight(params)
  const materials: MeshStandardMaterial[] = []
  return {
    createMaterial(source) {
      const map = feathers ?? (source as MeshStandardMaterial).map
      const material = disposables.keep(new MeshStandardMaterial({ map, ...outlineOf(source) }))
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
    dispose: () => disposables.dispose(),
  }
}

/** The properties of a material that decide which parts of a mesh can be seen, not how they look. */
function outlineOf(source: Material) {
  const { side, transparent, opacity, alphaTest } = source
  return { side, transparent, opacity, alphaTest, alphaMap: (source as MeshStandardMaterial).alphaMap }
}
