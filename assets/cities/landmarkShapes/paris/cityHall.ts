import { corners, sides, spread } from '../parts'
import type { Shape } from '../Sculptor'

/** A town hall with high roofs, and a little clock tower over the door. */
export const parisCityHall: Shape = (s) => {
  for (const side of sides) {
    s.hipped(0, side * 30, 122, 14, 0, 19, 30, 5)
    s.hipped(side * 54, 0, 14, 72, 0, 19, 30, 5)
    s.hipped(side * 20, 31, 13, 16, 0, 25, 40, 4.4)
    for (const x of spread(28, 46, 4)) s.gabled(side * x, 36.4, 3, 3, 18, 22.6, 25, 'z')
  }
  for (const x of [-20, 0, 20]) s.hipped(x, 0, 13, 60, 0, 19, 27, 5)
  for (const [x, z] of corners) s.hipped(x * 54, z * 31, 17, 17, 0, 24, 38, 5.5)
  s.box(0, 36, 14, 4, 0, 29)
  s.turned(0, 31, 8, [8, 28], [8, 36], [5, 38], [4.6, 44], [0.3, 50])
}
