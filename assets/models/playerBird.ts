import { addBody } from './body'
import { addFace } from './face'
import { toGlb } from './glb'
import { addTuckedLegs } from './legs'
import { addMantle } from './mantle'
import type { Surface } from './Surface'
import { addHalfTail } from './tail'
import { wholeBird } from './wholeBird'
import { addWing } from './wing'
import { beatLength, beatPose } from './wingBeat'

/** The pigeon that the player flies. */
export function playerBird(): Promise<Uint8Array> {
  return toGlb('Pigeon', pigeon(), { name: 'WingBeat', length: beatLength, frames: 30, pose: beatPose })
}

/** A flying pigeon: 18 units long, 35 from tip to tip. */
export function pigeon(): Surface {
  const bird = wholeBird([addBody, addFace], [addWing, addHalfTail])
  addMantle(bird)
  addTuckedLegs(bird)
  return bird
}
