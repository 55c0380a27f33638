import { Facade, Roof } from '@/procgen/records'
import { sides, spread } from '../parts'
import { rectangle, type Shape } from '../Sculptor'

/** A former power station with one chimney before its middle, and a tower of folded walls behind. */
export const tateModern: Shape = (s) => {
  s.paint(Facade.stone, Roof.concrete)
  s.box(0, 6, 196, 30, 0, 26)
  s.box(0, -14, 196, 24, 0, 32)
  s.box(0, 4, 170, 18, 26, 35) // the long window on the roof
  for (const side of sides) for (const x of spread(12, 92, 11)) s.box(side * x, 21, 3, 1.4, 0, 27)
  s.box(0, 22, 13, 13, 0, 91)
  s.box(0, 22, 11, 11, 91, 97)
  for (const side of sides) s.box(side * 5, 28.6, 2, 1.2, 0, 93)
  s.loft([
    { y: 0, outline: rectangle(62, -32, 44, 24) },
    { y: 34, outline: rectangle(66, -32, 36, 22) },
    { y: 65, outline: rectangle(72, -30, 17, 14) },
  ])
}
