import { Matrix4, Vector3 } from 'three'
import { Surface } from './Surface'
import { localTransform, skeleton, type Turns } from './skeleton'

/** The surface as its bones carry it in a pose. What stands still needs no skeleton any more. */
export function posed(surface: Surface, turns: Turns): Surface {
  const carried = new Map<string, Matrix4>()
  const carry = new Map<string, Matrix4>()
  const one = new Vector3(1, 1, 1)
  for (const bone of skeleton) {
    const { at, turn } = localTransform(bone, turns[bone.name])
    const parent = bone.parent === null ? new Matrix4() : (carried.get(bone.parent) as Matrix4)
    const place = parent.clone().multiply(new Matrix4().compose(at, turn, one))
    carried.set(bone.name, place)
    carry.set(bone.name, place.clone().multiply(new Matrix4().compose(bone.at, bone.axes, one).invert()))
  }
  const still = new Surface()
  still.triangles.push(...surface.triangles)
  for (const { at, bones } of surface.vertices) {
    const sum = new Vector3()
    for (const [bone, share] of Object.entries(bones)) {
      sum.addScaledVector(at.clone().applyMatrix4(carry.get(bone) as Matrix4), share)
    }
    still.vertices.push({ at: sum, bones: {} })
  }
  return still
}
