/** How fast the hand follows, per second. */
const FOLLOW_SPEED = 8
const LONGEST_STEP = 0.05

/** Degrees by which a hand that points down must turn to point along (dx, dy). The screen's y grows downwards. */
export const angleTowards = (dx: number, dy: number): number => (Math.atan2(dy, dx) * 180) / Math.PI - 90

/** The same direction as `angle`, reached from `from` on the shorter way: the result may lie beyond a full turn. */
export function shortestTurn(from: number, angle: number): number {
  const turn = (((angle - from) % 360) + 540) % 360
  return from + turn - 180
}

/** Rotation of the hand after `dt` more seconds, on its way to `target`. In degrees. */
export const followHand = (rotation: number, target: number, dt: number): number =>
  rotation + (target - rotation) * (1 - Math.exp(-FOLLOW_SPEED * Math.min(LONGEST_STEP, dt)))
