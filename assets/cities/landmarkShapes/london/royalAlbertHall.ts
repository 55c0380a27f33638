import { Facade, Roof } from '@/procgen/records'
import { corners, rods } from '../parts'
import { ellipse, type Shape, type Vector } from '../Sculptor'

export const royalAlbertHall: Shape = (s) => {
  const ring = (y: number, grow: number) => ({ y, outline: ellipse(0, 0, 66 + grow, 77 + grow, 40) })
  s.loft([
    ring(0, 4),
    ring(9, 4),
    ring(9.6, 0),
    ring(25, 0),
    ring(25.4, 5),
    ring(27, 5),
    ring(27.2, -1),
    ring(31, -1),
    ring(31.4, 1),
    ring(32.6, 1),
  ])
  s.paint(Facade.glass, Roof.metal)
  s.loft([ring(32, -8), ring(36, -16), ring(39, -30), ring(40.6, -46), ring(41.2, -62)])
  for (let i = 0; i < 20; i++) {
    const angle = (i / 20) * 2 * Math.PI
    const at = (grow: number, y: number): Vector => [
      ((66 + grow) / 2) * Math.cos(angle),
      y,
      ((77 + grow) / 2) * Math.sin(angle),
    ]
    rods(s, [at(-8, 32.4), at(-16, 36.4), at(-30, 39.4), at(-46, 41)], 0.7)
    s.beam(at(0.8, 9), at(0.8, 26), 1.6, false)
  }
  s.paint(Facade.stone, Roof.metal)
  for (const turn of [0, 90, 180, 270]) s.at(0, 0, turn).box(0, turn % 180 ? 34 : 39, 20, 9, 0, 17)
  for (const [x, z] of corners) s.box(x * 25, z * 29, 8, 8, 0, 9)
}
