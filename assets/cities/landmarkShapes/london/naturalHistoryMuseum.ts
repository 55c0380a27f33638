/*
 * Adds a long front with gables, mirrors the end pavilions, towers and rear wings through `side`,
 * then sets the portal and the central hall between them, all in fixed metres.
 */
import { corners, sides, spread, steeple } from '../parts'
import type { Shape } from '../Sculptor'

/** Long wings with arcades, and two towers over a portal like that of a cathedral. */
export const naturalHistoryMuseum: Shape = (s) => {
  s.gabled(0, 40, 210, 18, 0, 20, 30)
  for (const x of spread(-92, -24, 11)) {
    for (const side of sides) {
      s.gabled(side * x, 48, 4, 4, 0, 23, 27, 'z')
    }
  }
  for (const side of sides) {
    const end = side * 105
    s.hipped(end, 40, 22, 24, 0, 27, 40, 8)
    // The offsets are half of the pavilion's 22 by 24 metres, which centres a steeple on each
    // corner.
    for (const [dx, dz] of corners) steeple(s, end + dx * 11, 40 + dz * 12, 3.4, 0, 29, 38)
    const x = side * 13
    s.box(x, 46, 9, 9, 0, 48)
    s.turned(x, 46, 8, [9, 48], [8, 53], [0.4, 63])
    for (const [dx, dz] of corners) steeple(s, x + dx * 4.4, 46 + dz * 4.4, 2, 0, 50, 55)
    for (const z of [-2, 20]) s.gabled(side * 60, z, 92, 12, 0, 11, 15)
  }
  // The towers begin at 13 - 4.5 = 8.5 and the portal reaches 9, so they overlap and leave no gap.
  s.arch(0, 48, 18, 6, 0, 32, 10, 14)
  s.gabled(0, 47, 18, 7, 32, 32.4, 39, 'z')
  s.gabled(0, 6, 28, 74, 0, 24, 36, 'z')
}
