import { corners, pinnacles, sides, steeple } from '../parts'
import type { Shape } from '../Sculptor'

export const westminsterAbbey: Shape = (s) => {
  s.gabled(0, 4, 13, 140, 0, 31, 42, 'z')
  s.gabled(0, -14, 60, 13, 0, 31, 42)
  for (const side of sides) {
    s.box(side * 11, 14, 11, 116, 0, 16)
    for (let z = -38; z <= 62; z += 11) {
      if (Math.abs(z + 14) < 9) continue
      s.beam([side * 7, 27, z], [side * 17, 15, z], 1.2, false)
      steeple(s, side * 17, z, 2.2, 0, 18, 24)
    }
    const x = side * 11.5
    s.box(x, 68, 11, 11, 0, 62)
    for (const [dx, dz] of corners) steeple(s, x + dx * 5, 68 + dz * 5, 2.2, 0, 63, 69)
    for (const end of sides) steeple(s, end * 30, -14 + side * 6.5, 3, 0, 34, 46)
  }
  s.box(0, -14, 14, 14, 30, 46)
  // The king's chapel behind the choir.
  s.gabled(0, -64, 11, 26, 0, 20, 26, 'z')
  s.box(0, -62, 24, 26, 0, 13)
  for (const side of sides) pinnacles(s, [side * 13, -75], [side * 13, -50], 4, 2.4, 0, 24)
  // Chapter house and cloister on the south side.
  s.turned(27, -34, 8, [18, 0], [18, 18], [0.3, 30])
  for (const z of [12, 44]) s.gabled(32, z, 30, 5, 0, 6, 9)
  for (const x of [19, 45]) s.gabled(x, 28, 5, 32, 0, 6, 9, 'z')
}
