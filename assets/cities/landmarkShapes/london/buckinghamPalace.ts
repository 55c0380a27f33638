import { colonnade, portico, sides, spread } from '../parts'
import type { Shape } from '../Sculptor'

/** Four wings around a court. The front with the balcony looks down the avenue. */
export const buckinghamPalace: Shape = (s) => {
  const front = 46
  s.box(0, front, 104, 15, 0, 21)
  s.box(0, front, 100, 13, 21, 23)
  for (const x of [-46, 0, 46]) {
    const width = x ? 14 : 19
    s.box(x, front + 1.6, width, 15.6, 0, 22)
    portico(s, x, front + 8, width, 5, 8, 27, x ? 4 : 6)
  }
  s.box(0, front + 10, 13, 2, 6.6, 8) // the balcony
  for (const x of spread(-37, -12, 7)) for (const side of sides) s.box(side * x, front + 7.6, 1.1, 0.8, 7, 20)
  s.box(0, front + 7.7, 104, 1, 6, 7)
  for (const side of sides) s.box(side * 40, 4, 14, 70, 0, 19)
  s.box(0, -38, 104, 20, 0, 20)
  s.hipped(0, -38, 96, 13, 20, 20.4, 24, 6)
  // The garden side has a round bay in its middle.
  s.turned(0, -48, 20, [22, 0], [22, 23], [16, 24])
  portico(s, 0, -25, 24, 8, 0, 22, 6)
  colonnade(s, [-32, -25], [32, -25], 17, 1, 0, 9)
  for (const x of [-40, 40]) s.hipped(x, 4, 10, 60, 19, 19.4, 22, 4)
}
