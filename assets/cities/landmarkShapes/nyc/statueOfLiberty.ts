import { corners, sides } from '../parts'
import { type Outline, rectangle, type Shape } from '../Sculptor'

/** The statue on a star-shaped fort and a tall pedestal. */
export const statueOfLiberty: Shape = (s) => {
  s.solid()
  const star = (reach: number): Outline =>
    Array.from({ length: 22 }, (_, i) => {
      const angle = ((i + 0.5) / 22) * 2 * Math.PI
      const radius = i % 2 ? reach : 0.78 * reach
      return [radius * Math.cos(angle), radius * Math.sin(angle)] as const
    })
  s.loft(
    [
      { y: 0, outline: star(46) },
      { y: 8, outline: star(44) },
    ],
    false,
  )
  // A star isn't convex, so its lid is made of slices.
  const rim = star(44)
  rim.forEach(([x, z], i) => {
    const [nx, nz] = rim[(i + 1) % rim.length]
    s.face([0, 8, 0], [nx, 8, nz], [x, 8, z])
  })
  s.hipped(0, 0, 34, 34, 8, 13, 20, 4)
  s.loft([
    { y: 20, outline: rectangle(0, 0, 20, 20) },
    { y: 24, outline: rectangle(0, 0, 19, 19) },
    { y: 42, outline: rectangle(0, 0, 14.5, 14.5) },
  ])
  for (const turn of [0, 90, 180, 270]) {
    const side = s.at(0, 0, turn)
    for (const x of [-4.2, -1.4, 1.4, 4.2]) side.beam([x, 28, 9], [x, 38, 8.2], 1.1, false)
    side.box(0, 8.4, 11, 1.2, 38, 39.5)
  }
  s.box(0, 0, 17, 17, 42, 44)
  s.box(0, 0, 13, 13, 44, 47)

  // A long robe whose folds run down to her feet.
  const robe = (width: number, depth: number, x = 0, z = 0, fold = 0.07): Outline =>
    Array.from({ length: 24 }, (_, i) => {
      const angle = (i / 24) * 2 * Math.PI
      const ripple = 1 + (i % 2 ? fold : -fold)
      return [x + (ripple * width * Math.cos(angle)) / 2, z + (ripple * depth * Math.sin(angle)) / 2] as const
    })
  s.loft([
    { y: 47, outline: robe(11, 10.4, 0, 0, 0.1) },
    { y: 54, outline: robe(10, 9, 0, 0.2, 0.1) },
    { y: 63, outline: robe(9.2, 7.8, 0.1, 0.3, 0.08) },
    { y: 69, outline: robe(8, 6.6, 0.1, 0, 0.05) },
    { y: 74, outline: robe(8.6, 6.2, 0, 0, 0.04) },
    { y: 77.2, outline: robe(7.6, 4.8, 0, -0.1, 0.03) },
    { y: 78.6, outline: robe(3.2, 3, 0, 0.1, 0) },
  ])
  // A cloak from the left shoulder across to the right hip.
  s.limb(6, [[3.4, 76.6, 0.6], 2.6], [[1, 71, 3.1], 2.8], [[-2.8, 65, 3.2], 3], [[-4.4, 57, 1.4], 2])
  s.limb(10, [[0, 78, 0.1], 2.4], [[0, 79.6, 0.2], 2.5], [[0, 81.4, 0.4], 4], [[0, 83.2, 0.3], 3.9], [[0, 84.6, 0], 2])
  s.turned(0, 0.1, 12, [4.6, 82.8], [5, 84])
  for (let i = 0; i < 7; i++) {
    const angle = ((i - 3) / 6) * 2.7
    const [x, y] = [Math.sin(angle), Math.cos(angle)]
    s.limb(4, [[2.1 * x, 83.6 + 0.8 * y, 0.2], 0.7], [[5.4 * x, 83.8 + 4 * y, -0.2], 0.1])
  }
  // The right hand holds the torch up, the left one a tablet. Seen from the front, the right hand is on the left.
  s.limb(8, [[-3, 76, 0], 3.4], [[-4.6, 80.4, 0.3], 2.6], [[-4.9, 86, 0.5], 1.9], [[-4.9, 87.4, 0.5], 1.6])
  s.turned(-4.9, 0.5, 8, [0.9, 86.4], [1.2, 88.2], [3.2, 89], [3.2, 89.8], [1.4, 89.9], [1.9, 91], [0.2, 93])
  s.limb(8, [[3.2, 76, 0], 3.2], [[5, 71.6, 0.6], 2.8], [[4.4, 70, 3.6], 1.8])
  s.limb(4, [[4.9, 69, 3.4], 0.1], [[4.9, 69.05, 3.4], 3.4], [[5.5, 76, 2.6], 3.4], [[5.5, 76.05, 2.6], 0.1])
  for (const [x, z] of corners) s.box(x * 6.2, z * 6.2, 1.4, 1.4, 47, 47.8)
  for (const side of sides) s.box(side * 1.6, 4.8, 1.8, 2.4, 47, 48)
}
