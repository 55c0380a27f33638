/*
 * Builds a row of glowing squares that share one geometry and one material. Each refresh makes the
 * meshes anew from the parameters.
 */
import { Color, Group, Mesh, PlaneGeometry } from 'three'
import { Belongings } from '@/core/Belongings'
import { mix } from '@/core/maths'
import type { Scenery } from '@/menu/scenery'
import { createGlowMaterial } from '@/menu/scenery/createGlowMaterial'
import type { CapsuleParams } from '../../params/capsuleParams'
import { LETTER_LAYER } from '../../picture/layers'

const SIZE = 1.8
const [FIRST_X, LAST_X] = [-3, 8]

/** Creates a row of soft lights in front of the city. */
export function createStreetlights(params: CapsuleParams): Scenery {
  const object = new Group()
  const disposables = new Belongings()
  const square = disposables.keep(new PlaneGeometry(SIZE, SIZE))
  const material = disposables.keep(
    createGlowMaterial({ glowColor: { value: new Color('#9a9384') }, opacity: { value: 0.7 }, falloff: { value: 2 } }),
  )
  return {
    object,
    refresh() {
      const { showStreetlights, streetlightCount: count, streetlightY, streetlightZ } = params
      object.visible = showStreetlights
      // The old meshes can simply be dropped, since what they share is freed only by `dispose`.
      object.clear()
      for (let i = 0; i < count; i++) {
        const light = new Mesh(square, material)
        light.layers.set(LETTER_LAYER)
        // Five lights stand at fractions 0, 0.25, 0.5, 0.75 and 1 of the row. For a single light
        // the divisor is kept at 1, which avoids 0 / 0 and puts it at the start.
        light.position.set(mix(FIRST_X, LAST_X, i / Math.max(1, count - 1)), streetlightY, streetlightZ)
        object.add(light)
      }
    },
    dispose: () => disposables.dispose(),
  }
}
