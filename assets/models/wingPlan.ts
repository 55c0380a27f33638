import { Vector2, type Vector3 } from 'three'
import { mix, smoothstep } from '@/core/maths'
import { through } from './curve'
import { joints } from './skeleton'

/**
 * A point of the left wing seen from above: x towards the tip, y ahead. All functions here that take a `fold` expect 0
 * for the spread wing, and 1 for one that lies along the body.
 */
const flat = ({ x, z }: Vector3) => new Vector2(x, z)
const shoulder = flat(joints.shoulder)
const wrist = flat(joints.wrist)
const hand = flat(joints.hand)

/** Radians by which arm and hand turn back in a full fold. The hand's turn includes the arm's. */
const fullFold = { arm: 0.9, hand: 2.1 }

/** Turns a point backward about a vertical axis, by radians. */
const turnBack = (point: Vector2, pivot: Vector2, angle: number) => point.clone().rotateAround(pivot, -angle)

/** Where a point that is fixed to the arm lies once the wing is folded. */
export const armMoves = (point: Vector2, fold: number) => turnBack(point, shoulder, fullFold.arm * fold)
/** Where a point that is fixed to the hand lies once the wing is folded. */
export const handMoves = (point: Vector2, fold: number) =>
  turnBack(point, wrist, fullFold.hand * fold)
    .add(armMoves(wrist, fold))
    .sub(wrist)

/** The wing's leading line: from inside the body (-0.25) over shoulder (0) and wrist (1) to the end of the hand (2). */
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
/** Where a place on the leading line lies once the wing is folded. */
export const lineMoves = (s: number, fold: number) => (s < 1 ? armMoves : handMoves)(onLine(s), fold)

/** Height of the leading line. */
export const lineHeight = (s: number) => mix(joints.shoulder.y, joints.wrist.y, smoothstep(0, 1, s))
/** Height of the wing's skin over the leading line, at a distance `behind` it. */
export const camber = (behind: number) => 0.1 * behind - 0.034 * behind * behind

/** Height of the wing's coverts where they meet the body. */
export const rootHeight = (z: number): number => joints.shoulder.y + 0.42 + camber(shoulder.y + 0.3 - z)
