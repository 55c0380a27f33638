/*
 * Lines up the loggia, the domed hall, the stage house and the rear block from front to back along
 * z, at fixed measures.
 */
import { colonnade, ribbedDome, sides, spread } from '../parts'
import type { Shape } from '../Sculptor'

/** An opera house: loggia, dome and stage house, one behind and above the other. */
export const palaisGarnier: Shape = (s) => {
  s.box(0, 64, 66, 20, 0, 24)
  // Seven arches, 8 wide and 8 apart, join edge to edge from -28 to 28.
  for (const x of spread(-24, 24, 7)) s.arch(x, 73, 8, 4, 0, 11, 4.6, 8.6)
  colonnade(s, [-27, 75], [27, 75], 14, 1.4, 11, 21)
  s.box(0, 74, 68, 5, 21, 30)
  for (const side of sides) {
    s.hipped(side * 29, 74, 12, 7, 0, 31, 34, 2)
    s.turned(side * 29, 74, 6, [1.6, 34], [3, 37], [0.3, 41])
    s.turned(side * 44, 14, 16, [17, 0], [17, 21], [15, 22])
    s.dome(side * 44, 14, 15, 22, 8, 16)
  }
  s.box(0, 22, 72, 70, 0, 27)
  s.turned(0, 22, 32, [38, 27], [38, 35], [39, 35.4], [37, 36.4])
  // The dome takes up the drum's last ring, 37 wide at 36.4, and ends at 46.9, so the lantern's
  // foot at 46 is sunk into it.
  ribbedDome(s, [0, 22], 37, 36.4, 10.5, 16)
  s.turned(0, 22, 12, [8, 46], [8, 48.6], [2, 50.4])
  s.box(0, -24, 60, 32, 0, 34)
  s.gabled(0, -24, 54, 30, 34, 40, 54)
  for (const side of sides) s.gabled(side * 27, -24, 3, 32, 34, 41, 56)
  s.box(0, -56, 86, 36, 0, 24)
  s.hipped(0, -56, 80, 30, 24, 24.4, 31, 12)
}
