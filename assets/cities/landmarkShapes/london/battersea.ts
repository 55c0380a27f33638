/*
 * Places blocks at fixed sizes in metres, so the landmark's own size has no effect: a tall hall,
 * lower halls beside it, then a tower with a chimney at each corner.
 */
import { Facade, Roof } from '@/procgen/records'
import { corners, sides, spread } from '../parts'
import type { Shape } from '../Sculptor'

/** A power station of brick with four white chimneys. */
export const battersea: Shape = (s) => {
  s.paint(Facade.stone, Roof.concrete)
  s.box(0, 0, 50, 136, 0, 40)
  s.box(0, 0, 34, 110, 40, 46)
  for (const side of sides) {
    s.box(side * 42, 0, 34, 122, 0, 27)
    s.box(side * 42, 0, 24, 104, 27, 32)
    // The side halls end at 42 + 17 = 59 and these piers reach 59.5, so they stand half a metre
    // out from the wall.
    for (const z of spread(-54, 54, 13)) s.box(side * 58.6, z, 1.8, 3, 0, 28.5)
    for (const x of spread(-20, 20, 9)) s.box(x, side * 68, 2.4, 2, 0, 42)
  }
  for (const [x, z] of corners) {
    const [cx, cz] = [x * 34, z * 66]
    s.box(cx, cz, 24, 24, 0, 42)
    s.box(cx, cz, 20, 20, 42, 48)
    s.box(cx, cz, 15, 15, 48, 51)
    s.turned(cx, cz, 16, [11, 51], [10.4, 54], [8.4, 98], [9.4, 98.4], [9.4, 100], [8.4, 101])
    for (const face of sides) for (const dx of [-7, 0, 7]) s.box(cx + dx, cz + face * 12, 2.2, 1.4, 0, 45)
  }
}
