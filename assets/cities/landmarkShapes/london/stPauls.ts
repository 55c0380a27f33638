import { colonnade, portico, ribbedDome, ringOfColumns, sides } from '../parts'
import { ellipse, type Shape } from '../Sculptor'

export const stPauls: Shape = (s) => {
  // Walls of two storeys around nave, choir and transepts.
  s.box(0, 0, 36, 146, 0, 30)
  s.gabled(0, 0, 15, 146, 28, 31, 37, 'z')
  s.box(0, -4, 75, 34, 0, 30)
  s.gabled(0, -4, 75, 15, 28, 31, 37)
  s.prism(ellipse(0, -74, 20, 14, 12), 0, 29)
  for (const end of sides) {
    portico(s.at(end * 37, -4, end * -90), 0, 0, 18, 5, 0, 36, 4)
    s.turned(end * 38, -4, 12, [15, 0], [15, 11], [4, 14])
  }
  s.box(0, 70, 54, 16, 0, 26)
  colonnade(s, [-15, 79], [15, 79], 8, 1.8, 0, 14)
  s.box(0, 78, 33, 5, 14, 16)
  portico(s, 0, 76, 27, 9, 16, 36, 6)
  for (const side of sides) {
    const x = side * 21.5
    s.box(x, 71, 12, 12, 0, 37)
    s.turned(x, 71, 8, [11, 37], [11, 50], [8.5, 51], [7.4, 58], [4.2, 61], [2.4, 64], [0.2, 68])
    ringOfColumns(s, [x, 71], 11.8, 8, 1.1, 37, 51)
  }
  // The drum in its ring of columns, the dome and the lantern.
  const z = -4
  s.turned(0, z, 32, [42, 28], [42, 42], [34, 43], [34, 59], [32, 60], [32, 66])
  s.turned(0, z, 32, [43, 55.5], [43, 58], [41, 58.6])
  ringOfColumns(s, [0, z], 40, 32, 1.5, 42, 56)
  ribbedDome(s, [0, z], 33, 66, 20, 16)
  s.turned(0, z, 10, [9, 85], [9, 87], [6, 87.5], [6, 96], [4.4, 98], [3, 102], [1.6, 104], [1.8, 106], [0.3, 107])
  s.beam([0, 105, z], [0, 111, z], 0.7)
  s.beam([-1.6, 109, z], [1.6, 109, z], 0.7)
}
