const TURN = 2 * Math.PI

/** The same direction within half a turn of 0: how far, and to which side. */
export function wrapAngle(angle: number): number {
  return angle - TURN * Math.ceil(angle / TURN - 0.5)
}
