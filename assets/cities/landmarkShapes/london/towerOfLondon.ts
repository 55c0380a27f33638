import { Facade, Roof } from '@/procgen/records'
import { corners, sides, spread } from '../parts'
import type { Sculptor, Shape } from '../Sculptor'

/** A white keep inside a ring of walls and towers, with a lower ring around that. */
export const towerOfLondon: Shape = (s) => {
  s.paint(Facade.stone, Roof.concrete)
  s.box(0, 0, 32, 36, 0, 23)
  for (const [x, z] of corners) {
    const [cx, cz] = [x * 16, z * 18]
    s.box(cx, cz, 5.6, 5.6, 0, 27.5)
    s.turned(cx, cz, 8, [5, 27.5], [5.2, 29.5], [3.4, 31.5], [0.3, 34])
  }
  for (const x of spread(-11, 11, 6)) for (const z of sides) s.box(x, z * 18, 1.6, 1, 0, 24.5)
  ring(s, 132, 122, 11, 10, 17)
  ring(s, 184, 174, 7, 8, 9)
  s.gabled(4, -48, 80, 14, 0, 14, 19) // the house of the crown jewels
  for (const x of [-32, 40]) s.box(x, -48, 6, 16, 0, 21)
  s.gabled(-48, -34, 12, 24, 0, 8, 13, 'z')
  s.gabled(-50, 18, 10, 44, 0, 9, 14, 'z')
  s.gabled(48, 14, 10, 40, 0, 10, 15, 'z')
  s.gabled(-34, 52, 34, 9, 0, 9, 14)
}

function ring(s: Sculptor, width: number, depth: number, height: number, tower: number, towerHeight: number): void {
  for (const side of sides) {
    s.box(0, (side * depth) / 2, width, 3, 0, height)
    s.box((side * width) / 2, 0, 3, depth, 0, height)
    for (const t of [-0.5, -0.17, 0.17, 0.5]) {
      s.turned(t * width, (side * depth) / 2, 10, [tower, 0], [tower, towerHeight])
      if (Math.abs(t) < 0.5) s.turned((side * width) / 2, t * depth, 10, [tower, 0], [tower, towerHeight])
    }
  }
}
