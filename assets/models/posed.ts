import { Matrix4, Vector3 } from 'three'
import { Surface } from './Surface'
import { localTransform, skeleton, type Turns } from './skeleton'

/** For each bone the matrix that moves its vertices from rest into a pose. */
export function movesOf(turns: Turns): Map<string, Matrix4> {
  const one = new Vector3(1, 1, 1)
  const places = new Map<string, Matrix4>()
  const moves = new Map<string, Matrix4>()
  for (const bone of skeleton) {
    const { at, turn } = localTransform(bone, turns)
    const place = new Matrix4().compose(at, turn, one)
    if (bone.parent) place.premultiply(places.get(bone.parent) as Matrix4)
    places.set(bone.name, place)
    moves.set(bone.name, place.clone().multiply(new Matrix4().compose(bone.at, bone.axes, one).invert()))
  }
  return moves
}

/** A surface in a pose, without bones: for models that don't move. */
export function posed({ vertices, triangles }: Surface, turns: Turns): Surface {
  const moves = movesOf(turns)
  const still = new Surface()
  still.triangles.push(...triangles)
  for (const { at, bones } of vertices) {
    const sum = new Vector3()
    for (const [bone, share] of Object.entries(bones)) {
      sum.addScaledVector(at.clone().applyMatrix4(moves.get(bone) as Matrix4), share)
    }
    still.vertices.push({ at: sum, bones: {} })
  }
  return still
}
