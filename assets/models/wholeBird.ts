import { addBody } from './body'
import { addFace } from './face'
import { Surface } from './Surface'
import { mirrored } from './skeleton'
import { addHalfTail } from './tail'

/** Body, face, tail and wings, bound to the skeleton. The left wing is given; the right one is its mirror image. */
export function wholeBird(addLeftWing: (surface: Surface) => void): Surface {
  const half = new Surface()
  addLeftWing(half)
  addHalfTail(half)
  const bird = new Surface()
  addBody(bird)
  addFace(bird)
  bird.add(half)
  bird.mirror(half, mirrored)
  return bird
}
