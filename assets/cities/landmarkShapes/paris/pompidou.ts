import { Facade, Roof } from '@/procgen/records'
import { braces, rods, sides, spread } from '../parts'
import type { Shape } from '../Sculptor'

/** A building with its frame, its pipes and its stairs on the outside. The stairs climb the front in a glass tube. */
export const pompidou: Shape = (s) => {
  s.paint(Facade.glass, Roof.metal)
  s.box(0, 0, 162, 42, 0, 38)
  s.paint(Facade.metal, Roof.metal)
  for (const side of sides) {
    const z = side * 26
    const posts = spread(-81, 81, 14)
    for (const x of posts) s.beam([x, 0, z], [x, 41, z], 1.3)
    for (const y of spread(6, 41, 6)) {
      s.beam([-81, y, z], [81, y, z], 0.8, false)
      for (const x of posts) s.beam([x, y, side * 20], [x, y, z], 0.8, false)
    }
    for (let i = 1; i < posts.length; i += 2) {
      braces(
        s,
        [
          [posts[i - 1], 6, z],
          [posts[i - 1], 41, z],
        ],
        [
          [posts[i], 6, z],
          [posts[i], 41, z],
        ],
        3,
        0.4,
      )
    }
  }
  const stair = [-76, -48, -42, -14, -8, 20, 26, 54, 60, 76]
  const level = [5, 12, 12, 19, 19, 26, 26, 33, 33, 39]
  s.limb(8, ...stair.map((x, i) => [[x, level[i], 29], 4.4] as const))
  // Pipes at the back, tanks and funnels on the roof.
  for (const x of spread(-70, 70, 15))
    s.limb(7, [[x, 0, -28.6], 2.8], [[x, 40, -28.6], 2.8], [[x, 43.4, -24], 2.8], [[x, 43.6, -16], 2.8])
  for (const [x, width] of [
    [-52, 24],
    [-12, 18],
    [34, 30],
  ])
    s.box(x, -4, width, 14, 38, 43)
  for (const x of [-30, 10, 62])
    rods(
      s,
      [
        [x, 38, 8],
        [x, 44, 8],
        [x + 3, 45, 8],
      ],
      2.6,
    )
}
