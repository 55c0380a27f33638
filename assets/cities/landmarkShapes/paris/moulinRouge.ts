/*
 * Sets a round mill with four sails on top of a low, flat hall.
 */
import { sides } from '../parts'
import type { Shape } from '../Sculptor'

export const moulinRouge: Shape = (s) => {
  s.box(0, -4, 30, 36, 0, 10)
  for (const side of sides) s.hipped(side * 11, 16, 8, 8, 0, 12, 15, 3)
  s.turned(0, 10, 10, [8.4, 8], [6, 18], [6.8, 18.2], [0.4, 22])
  for (let i = 0; i < 4; i++) {
    // The half step puts the sails on the diagonals, at 45, 135, 225 and 315 degrees.
    const angle = ((i + 0.5) / 4) * 2 * Math.PI
    const [x, y] = [Math.cos(angle), Math.sin(angle)]
    s.beam([0, 17, 14.6], [9 * x, 17 + 9 * y, 14.6], 0.5)
    // Adding (-y, x) shifts the blade by 1 at right angles to its spar.
    s.limb(
      4,
      [[1.6 * x - y, 17 + 1.6 * y + x, 14.6], 0.3],
      [[1.7 * x - y, 17 + 1.7 * y + x, 14.6], 2],
      [[9 * x - y, 17 + 9 * y + x, 14.6], 2.2],
    )
  }
}
