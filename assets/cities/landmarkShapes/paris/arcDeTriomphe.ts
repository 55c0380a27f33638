import { Facade, Roof } from '@/procgen/records'
import { sides, spread } from '../parts'
import type { Shape } from '../Sculptor'

export const arcDeTriomphe: Shape = (s) => {
  s.paint(Facade.stone, Roof.concrete).solid()
  const [width, depth] = [44, 21]
  const main = 14.6
  const pier = (width - main) / 2
  s.arch(0, 0, main, depth, 0, 36, main, 29.2)
  for (const side of sides) {
    const x = side * (main / 2 + pier / 2)
    s.at(x, 0, 90).arch(0, 0, depth, pier, 0, 36, 8.4, 18.7)
    for (const front of sides) {
      const z = (front * depth) / 2
      // A group of figures on its pedestal, and a relief above.
      s.hipped(x, z, 10, 4.4, 0, 4.6, 6, 1)
      s.turned(x, z, 10, [6, 6], [7.4, 9], [6.4, 13], [4, 16.5], [0.6, 19])
      s.hipped(x, z, 10, 2, 21.6, 22.4, 27.6, 0.9)
    }
  }
  s.box(0, 0, width + 0.8, depth + 0.8, 30, 31)
  s.box(0, 0, width + 2, depth + 2, 36, 38)
  s.box(0, 0, width, depth, 38, 46.5)
  for (const front of sides) {
    for (const x of spread(-19.5, 19.5, 10)) s.box(x, (front * depth) / 2, 2.2, 0.9, 39.5, 45)
    for (const z of spread(-7.5, 7.5, 4)) s.box((front * width) / 2, z, 0.9, 2.2, 39.5, 45)
  }
  s.box(0, 0, width + 1.6, depth + 1.6, 46.5, 48)
  s.box(0, 0, width - 2, depth - 2, 48, 50)
}
