import { Group, Mesh, MeshBasicMaterial, PlaneGeometry, type Texture } from 'three'
import type { Belongings } from '@/core/Belongings'
import type { CapsuleParams } from '../../params/capsuleParams'
import { LETTER_LAYER } from '../../picture/layers'
import { paintLetters } from './paintSign'
import type { SignPlan } from './SignPlan'

const LAYERS_PER_UNIT = 48
const FEWEST_LAYERS = 6
/** Growth of the text from the first to the last layer, for each unit of depth. */
const GROWTH = 0.06

/** Creates text with depth, from layers that all show the same picture of it. Its front is at z = 0. */
export function createLetters(params: CapsuleParams, plan: SignPlan, disposables: Belongings): Group {
  const depth = Math.max(0.001, params.chunkyTextDepth)
  const shape = disposables.keep(new PlaneGeometry(plan.width, plan.height))
  const createMaterial = (map: Texture) =>
    disposables.keep(new MeshBasicMaterial({ map: disposables.keep(map), transparent: true, alphaTest: 0.01 }))
  const front = new Mesh(shape, createMaterial(paintLetters(plan, params.faceColor, params.borderColor)))
  front.renderOrder = 2
  const letters = new Group().add(front)

  const sides = createMaterial(paintLetters(plan, params.textColor, params.textColor))
  const count = Math.max(FEWEST_LAYERS, Math.round(LAYERS_PER_UNIT * depth))
  for (let i = 1; i <= count; i++) {
    const layer = new Mesh(shape, sides)
    const size = 1 + (GROWTH * depth * i) / count
    layer.scale.set(size, size, 1)
    layer.position.z = (-depth * i) / count
    layer.renderOrder = 1
    letters.add(layer)
  }
  const back = new Mesh(shape, sides)
  back.scale.x = -1
  back.rotation.y = Math.PI
  back.position.z = -depth - 0.01
  back.renderOrder = 1
  letters.add(back)
  letters.traverse(({ layers }) => layers.set(LETTER_LAYER))
  return letters
}
