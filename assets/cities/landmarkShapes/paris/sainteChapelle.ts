/*
 * Builds a gabled chapel from fixed measures: ten small steeples stand along its sides, and a
 * slender spire rises to 75.
 */
import { sides, steeple } from '../parts'
import type { Shape } from '../Sculptor'

export const sainteChapelle: Shape = (s) => {
  s.gabled(0, 0, 12, 32, 0, 30, 42, 'z')
  s.turned(0, -16, 8, [12, 0], [12, 30], [0.3, 41])
  for (const side of sides) {
    for (const z of [-12, -5, 2, 9, 16]) steeple(s, side * 7.2, z, 2.2, 0, 31, 37)
    s.turned(side * 6.6, 16, 8, [3, 0], [3, 36], [0.3, 46])
  }
  s.turned(0, -2, 8, [4, 38], [3.6, 49], [4.4, 49.3], [0.2, 75])
}
