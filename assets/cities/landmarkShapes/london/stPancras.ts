import { corners, sides, spread, steeple } from '../parts'
import type { Shape } from '../Sculptor'

/** A hotel like a castle in front of a station, with a clock tower on the right and a lower tower on the left. */
export const stPancras: Shape = (s) => {
  s.hipped(0, 0, 88, 17, 0, 28, 40, 7)
  for (const x of spread(-38, 38, 12)) {
    s.gabled(x, 7.4, 4, 4, 26, 32, 36, 'z')
    steeple(s, x + 3.4, -2, 1.8, 34, 43, 44)
  }
  for (const [x, side, eaves, top] of [
    [43, 11, 56, 82],
    [-40, 13, 46, 72],
  ]) {
    s.hipped(x, 3, side, side, 0, eaves, top, side / 2 - 1.2)
    for (const [dx, dz] of corners) steeple(s, x + (dx * side) / 2, 3 + (dz * side) / 2, 2.4, 0, eaves + 4, eaves + 13)
    for (const face of sides) s.gabled(x, 3 + face * (side / 2 - 1.2), 5, 3, eaves - 2, eaves + 5, eaves + 9, 'z')
  }
}
