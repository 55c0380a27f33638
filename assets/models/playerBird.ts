import { addBody, addTuckedLegs } from './body'
import { toGlb } from './glb'
import { addMantle } from './mantle'
import { Surface } from './Surface'
import { mirroredName } from './skeleton'
import { addHalfTail } from './tail'
import { addWing } from './wing'
import { beatLength, beatPose } from './wingBeat'

/** The pigeon that the player flies: 18 units long, 35 from tip to tip. */
export function playerBird(): Promise<Uint8Array> {
  return toGlb('Pigeon', pigeon(), { name: 'WingBeat', length: beatLength, frames: 30, pose: beatPose })
}

/** Its skin as it is bound to the bones. */
export function pigeon(): Surface {
  const half = new Surface()
  addWing(half)
  addHalfTail(half)
  const bird = new Surface()
  addBody(bird)
  addMantle(bird)
  addTuckedLegs(bird)
  bird.add(half)
  bird.mirror(half, mirroredName)
  return bird
}
