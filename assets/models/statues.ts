import { type Matrix4, Vector3 } from 'three'
import { addLowPolyBody } from './body'
import { addLowPolyClosedWing } from './closedWing'
import { addLowPolyFace } from './face'
import { toGlb } from './glb'
import { addStandingLegs } from './legs'
import { movesOf, posed } from './posed'
import { mirrored, type Turns, tailFeathers } from './skeleton'
import { addLowPolyHalfTail } from './tail'
import { wholeBird } from './wholeBird'
import { addLowPolyWing } from './wing'

interface Stance {
  wings: 'closed' | 'open'
  turns: Turns
}

const bothSides = (turns: Turns): Turns => ({
  ...turns,
  ...Object.fromEntries(Object.entries(turns).map(([bone, turn]) => [mirrored(bone), turn])),
})

/**
 * The poses in degrees. Body: [pitch, …], where below 0 is nose up. Neck and head: [roll, nod, look]. Wings: [twist,
 * back, down].
 */
const stances: Stance[] = [
  // A pigeon that looks out over its square.
  { wings: 'closed', turns: { body: [-38, 0, 0], neck: [0, -34, 0], head: [0, 66, 0], tail: [18, 0, 0] } },
  // A pigeon that takes off.
  {
    wings: 'open',
    turns: {
      body: [-44, 0, 0],
      neck: [0, -14, 0],
      head: [0, 48, 0],
      tail: [34, 0, 0],
      ...bothSides({ wing: [0, 0, -66], arm: [0, 12, 0], hand: [0, -4, -8] }),
    },
  },
  // A pigeon that picks up a crumb.
  { wings: 'closed', turns: { body: [6, 0, 0], neck: [0, 34, 0], head: [0, 34, 0], tail: [8, 0, 0] } },
  // A pigeon that lands, with its tail spread and its wings half folded.
  {
    wings: 'open',
    turns: {
      body: [-56, 0, 0],
      neck: [0, -6, 20],
      head: [0, 54, 24],
      tail: [50, 0, 0],
      ...bothSides({ wing: [0, 0, -42], arm: [0, -12, 0], hand: [0, -62, 8] }),
      ...bothSides(Object.fromEntries(tailFeathers.map((feather) => [feather, [0, -22, 0] as const]))),
    },
  },
]

const hip = new Vector3(0.95, 1.3, -1.4)

/** A statue of a pigeon in one of four poses. Parks have dozens of them, so it has few vertices. */
export function statue(pose: number): Promise<Uint8Array> {
  const { wings, turns } = stances[pose - 1]
  const bird = wholeBird(
    [addLowPolyBody, addLowPolyFace],
    [wings === 'open' ? addLowPolyWing : addLowPolyClosedWing, addLowPolyHalfTail],
  )
  const standing = posed(bird, turns)
  addStandingLegs(standing, hip.clone().applyMatrix4(movesOf(turns).get('body') as Matrix4))
  return toGlb('Statue', standing)
}
