import { Box3, Vector3 } from 'three'
import { addLowPolyBody } from './body'
import { addLowPolyClosedWing } from './closedWing'
import { addLowPolyFace } from './face'
import { toGlb } from './glb'
import { addLimb } from './limb'
import { posed } from './posed'
import { addLowPolyHalfTail } from './tail'
import { wholeBird } from './wholeBird'

/** Width of the model. */
const WIDTH = 0.74
/** Height of the feet in the model. */
const FEET = -1.3

/**
 * A pigeon on a wire, seen only as an outline against the sky, from behind: upright, with its tail below the wire and
 * its bill to the side.
 */
export function perchedBird(): Promise<Uint8Array> {
  const bird = posed(wholeBird([addLowPolyBody, addLowPolyFace], [addLowPolyClosedWing, addLowPolyHalfTail]), {
    body: [-52, 0, 0],
    neck: [0, -26, 0],
    head: [0, 72, 62],
    tail: [6, 0, 0],
  })
  const hip = bird.vertices.reduce(
    (low, { at }) => (at.z > -2.5 && at.z < 0.5 && at.y < low.y ? at : low),
    new Vector3(),
  )
  const feet = hip.y - 0.9
  for (const side of [0.8, -0.8])
    addLimb(
      bird,
      [
        [side, hip.y + 1, hip.z, 0.4],
        [side, feet, hip.z + 0.3, 0.22],
      ],
      {},
      3,
      5,
    )

  const box = new Box3().setFromPoints(bird.vertices.map(({ at }) => at))
  const scale = WIDTH / (box.max.x - box.min.x)
  for (const { at } of bird.vertices)
    at.set(at.x, at.y - feet, at.z - hip.z)
      .multiplyScalar(scale)
      .setY(at.y + FEET)
  return toGlb('PerchedPigeon', bird)
}
