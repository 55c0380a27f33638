/*
 * Builds the tower from two lattices that meet at height 48, with decks around them and a mast up
 * to 333. Both lattices have a reach of 28.5 where they meet, so the outline runs on without a
 * step.
 */
import { ironTower } from '../ironTower'
import { rods } from '../parts'
import { rectangle, type Shape, type Vector } from '../Sculptor'

export const tokyoTower: Shape = (s) => {
  s.solid()
  ironTower(
    s,
    [
      { y: 0, reach: 44, leg: 11 },
      { y: 24, reach: 35.5, leg: 10 },
      { y: 48, reach: 28.5, leg: 9 },
    ],
    2,
    12,
  )
  ironTower(
    s,
    [
      { y: 48, reach: 28.5 },
      { y: 80, reach: 21 },
      { y: 112, reach: 15.4 },
      { y: 144, reach: 11.6 },
      { y: 196, reach: 7.6 },
      { y: 248, reach: 4.6 },
    ],
    1.9,
    16,
  )
  for (const turn of [0, 90, 180, 270]) {
    const side = s.at(0, 0, turn)
    // The arch starts at height 20 with z = 36 and peaks at 44 with z = 29, so it leans inwards
    // with the legs.
    const arc = Array.from({ length: 9 }, (_, i): Vector => {
      const angle = (i / 8) * Math.PI
      return [-27 * Math.cos(angle), 20 + 24 * Math.sin(angle), 36 - 7 * Math.sin(angle)]
    })
    rods(side, arc, 1.6)
    // These pairs repeat stations of the lattices above. Change a reach there and here together,
    // or the beams miss the edges.
    for (const [y, reach] of [
      [48, 28.5],
      [80, 21],
      [112, 15.4],
      [196, 7.6],
    ]) {
      side.beam([-reach, y, reach], [reach, y, reach], 1.8, false)
    }
  }
  s.box(0, 0, 46, 46, 0, 21) // shops between the legs
  s.box(0, 0, 38, 38, 21, 24)

  s.loft([
    { y: 140, outline: rectangle(0, 0, 22, 22) },
    { y: 145, outline: rectangle(0, 0, 30, 30) },
    { y: 156, outline: rectangle(0, 0, 30, 30) },
    { y: 159, outline: rectangle(0, 0, 24, 24) },
  ])
  s.face(...rectangle(0, 0, 22, 22).map(([x, z]): Vector => [x, 140, z]))
  s.turned(0, 0, 12, [8, 242], [14, 247], [14, 254], [9, 257], [7, 262])
  s.turned(0, 0, 6, [5, 260], [4.2, 284], [3, 286], [2.4, 312], [1.2, 314], [0.4, 333])
}
