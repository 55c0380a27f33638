/*
 * Builds a fort on the Sculptor from boxes, turned towers and domes, with nearly every size a
 * share of the landmark's width, depth or height.
 */
import type { Shape } from './Sculptor'

/** A fort: a wall with round towers, and a keep inside. */
export const fort: Shape = (s, { width, depth, height }) => {
  s.solid()
  const wall = 0.4 * height
  for (const side of [-1, 1]) {
    s.box(0, side * (depth / 2 - 2), width, 4, 0, wall)
    s.box(side * (width / 2 - 2), 0, 4, depth, 0, wall)
    for (const end of [-1, 1]) {
      s.turned(side * (width / 2 - 4), end * (depth / 2 - 4), 16, [12, 0], [12, 1.3 * wall])
    }
  }
  // Grows with the shorter side and stops at 36 metres, reached at a side of 100; a side of 60
  // gives 21.6.
  const keep = Math.min(36, 0.36 * Math.min(width, depth))
  s.box(0, 0, keep, keep, 0, 0.78 * height)
  for (const x of [-1, 1]) {
    for (const z of [-1, 1]) {
      const [cx, cz] = [(x * keep) / 2, (z * keep) / 2]
      s.box(cx, cz, 6, 6, 0, 0.86 * height)
      s.dome(cx, cz, 6, 0.86 * height, 0.14 * height, 8)
    }
  }
}
