/*
 * Draws either a plain tapering tower, above a height of 120, or a steeple with corner turrets,
 * which gets a church behind it if the site is deep enough.
 */
import { corners } from './parts'
import { rectangle, type Shape } from './Sculptor'

/** A tower that grows narrower all the way up. A slender one is a steeple. */
export const spire: Shape = (s, { width, depth, height }) => {
  if (height > 120) {
    s.loft([
      { y: 0, outline: rectangle(0, 0, width, depth) },
      { y: 0.78 * height, outline: rectangle(0, 0, 0.28 * width, 0.28 * depth) },
      { y: height, outline: rectangle(0, 0, 0.06 * width, 0.04 * depth) },
    ])
    return
  }
  // On a site of 20 by 30 with height 50 the tower is 10 wide, and as 30 exceeds 16, a nave
  // follows.
  const side = Math.min(width, depth, 0.2 * height)
  const front = depth / 2 - side / 2
  const walls = 0.44 * height
  if (depth > 1.6 * side) {
    s.gabled(0, -side / 2, 0.6 * width, depth - side, 0, 0.2 * height, 0.32 * height, 'z')
    s.box(0, -side / 2, width, 0.94 * (depth - side), 0, 0.14 * height)
  }
  s.box(0, front, side, side, 0, walls)
  for (const [x, z] of corners) {
    const [cx, cz] = [0.46 * side * x, front + 0.46 * side * z]
    s.hipped(cx, cz, 0.16 * side, 0.16 * side, 0, walls + 0.2 * side, walls + 0.6 * side)
  }
  const rings = [
    [0.84, 0],
    [0.84, 0.16],
    [0.94, 0.17],
    [0.66, 0.2],
    [0.6, 0.36],
    [0.68, 0.37],
    [0.44, 0.42],
    [0.02, 1],
  ] as const
  // Rise 0 is the top of the walls and 1 the full height.
  s.turned(0, front, 8, ...rings.map(([share, rise]) => [side * share, walls + rise * (height - walls)] as const))
}
