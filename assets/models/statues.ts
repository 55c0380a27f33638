import { Vector3 } from 'three'
import { addBody } from './body'
import { addClosedWing } from './closedWing'
import { toGlb } from './glb'
import { addLimb } from './limb'
import { addMantle } from './mantle'
import { posed } from './posed'
import { Surface } from './Surface'
import { mirroredName, type Turns, tailFeathers } from './skeleton'
import { addHalfTail } from './tail'
import { addWing } from './wing'

interface Stance {
  wings: 'closed' | 'open'
  turns: Turns
}

const bothSides = (turns: Turns): Turns => ({
  ...turns,
  ...Object.fromEntries(Object.entries(turns).map(([bone, turn]) => [mirroredName(bone), turn])),
})

/** In degrees. The body's pitch is nose up below 0; neck and head [roll, nod, look]; wings [twist, back, down]. */
const stances: Stance[] = [
  // Surveys its square.
  { wings: 'closed', turns: { Bone001: [-38, 0, 0], Bone130: [0, -34, 0], Bone131: [0, 66, 0], Bone014: [18, 0, 0] } },
  // Is about to leave.
  {
    wings: 'open',
    turns: {
      Bone001: [-44, 0, 0],
      Bone130: [0, -14, 0],
      Bone131: [0, 48, 0],
      Bone014: [34, 0, 0],
      ...bothSides({ Bone002: [0, 0, -66], Bone003: [0, 12, 0], Bone004: [0, -4, -8] }),
    },
  },
  // Has found a crumb.
  { wings: 'closed', turns: { Bone001: [6, 0, 0], Bone130: [0, 34, 0], Bone131: [0, 34, 0], Bone014: [8, 0, 0] } },
  // Has just landed: tail spread, wings half folded.
  {
    wings: 'open',
    turns: {
      Bone001: [-56, 0, 0],
      Bone130: [0, -6, 20],
      Bone131: [0, 54, 24],
      Bone014: [50, 0, 0],
      ...bothSides({ Bone002: [0, 0, -42], Bone003: [0, -12, 0], Bone004: [0, -62, 8] }),
      ...bothSides(Object.fromEntries(tailFeathers.map((feather) => [feather, [0, -22, 0] as const]))),
    },
  },
]

/** A pigeon to be cast in gold, in one of four poses. */
export function statue(pose: number): Promise<Uint8Array> {
  const { wings, turns } = stances[pose - 1]
  const half = new Surface()
  if (wings === 'closed') addClosedWing(half)
  else addWing(half)
  addHalfTail(half)
  const bird = new Surface()
  addBody(bird)
  if (wings === 'open') addMantle(bird)
  bird.add(half)
  bird.mirror(half, mirroredName)
  const standing = posed(bird, turns)
  addStandingLegs(standing, turns)
  return toGlb('Statue', standing)
}

/** Upright shanks under the hips, toes spread on the ground. */
function addStandingLegs(standing: Surface, turns: Turns): void {
  const body = new Surface()
  body.vertices.push({ at: new Vector3(0.95, 1.3, -1.4), bones: { Bone001: 1 } })
  const { x, y, z } = posed(body, turns).vertices[0].at
  const ground = y - 4.6
  for (const side of [1, -1]) {
    const foot = [side * x, ground + 0.28, z + 0.1, 0.24]
    addLimb(
      standing,
      [[side * x, y, z, 0.95], [side * x, y - 1.3, z + 0.25, 0.55], [side * x, y - 2.2, z - 0.1, 0.26], foot],
      {},
    )
    for (const [turn, length] of [
      [-32, 1.7],
      [0, 2],
      [32, 1.7],
      [180, 1],
    ]) {
      const angle = (turn * Math.PI) / 180
      const toe = (reach: number, height: number, radius: number) => [
        side * x + Math.sin(angle) * reach,
        ground + height,
        z + 0.1 + Math.cos(angle) * reach,
        radius,
      ]
      addLimb(standing, [toe(0, 0.28, 0.2), toe(length * 0.5, 0.24, 0.19), toe(length, 0.08, 0.05)], {})
    }
  }
}
