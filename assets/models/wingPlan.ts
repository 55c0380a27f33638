import { Vector2, type Vector3 } from 'three'
import { mix, smoothstep } from '@/core/maths'
import { through } from './curve'
import { joints } from './skeleton'

/**
 * The plan of the left wing, drawn from above in (x, z): +x to the tip, +z ahead. `fold` goes from 0, spread, to 1, along
 * the body.
 */
const flat = ({ x, z }: Vector3) => new Vector2(x, z)
const shoulder = flat(joints.shoulder)
const wrist = flat(joints.wrist)
const hand = flat(joints.hand)

/** How far arm and hand turn back in a full fold; the hand's turn includes the arm's. */
const fullFold = { arm: 0.9, hand: 2.1 }

/** Backward about the upright axis. */
const turnBack = (point: Vector2, pivot: Vector2, angle: number) => point.clone().rotateAround(pivot, -angle)

/** Where a point goes that is fixed to the arm or the hand. */
export const armMoves = (point: Vector2, fold: number) => turnBack(point, shoulder, fullFold.arm * fold)
export const handMoves = (point: Vector2, fold: number) =>
  turnBack(point, wrist, fullFold.hand * fold)
    .add(armMoves(wrist, fold))
    .sub(wrist)

/** The leading line: from inside the body (-0.25) over shoulder (0) and wrist (1) to the end of the hand (2). */
const line = through([
  [-0.25, 0.3, 0.5],
  [0, shoulder.x, shoulder.y],
  [0.5, mix(shoulder.x, wrist.x, 0.5), 1.75],
  [1, wrist.x, wrist.y],
  [1.35, 7.95, 2.12],
  [2, hand.x, hand.y],
])
export const onLine = (s: number) => {
  const [x, z] = line(s)
  return new Vector2(x, z)
}
export const lineMoves = (s: number, fold: number) => (s < 1 ? armMoves : handMoves)(onLine(s), fold)

/** Height of the leading line, and how the wing's skin falls behind it: the camber. */
export const lineHeight = (s: number) => mix(joints.shoulder.y, joints.wrist.y, smoothstep(0, 1, s))
export const camber = (behind: number) => 0.1 * behind - 0.034 * behind * behind

/** Height of the wing's coverts where it leaves the body. */
export const rootHeight = (z: number): number => joints.shoulder.y + 0.42 + camber(shoulder.y + 0.3 - z)
