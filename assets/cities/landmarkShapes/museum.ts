import { portico, sides, spread } from './parts'
import type { Shape } from './Sculptor'

/** A broad house with a portico and a skylight. */
export const museum: Shape = (s, { width, depth, height }) => {
  const porch = Math.min(12, 0.16 * depth)
  const walls = 0.66 * height
  const front = Math.min(0.4 * width, 2.6 * height)
  s.box(0, -porch / 2, width, depth - porch, 0, walls)
  for (const side of sides) {
    const wing = 0.2 * width
    s.hipped(
      side * (width / 2 - wing / 2),
      -porch / 2,
      wing,
      depth - 0.9 * porch,
      0,
      1.08 * walls,
      0.86 * height,
      0.3 * wing,
    )
  }
  for (const x of spread(-0.2, 0.2, 3)) {
    s.gabled(x * width, -porch / 2, 0.12 * width, 0.7 * (depth - porch), walls, 1.05 * walls, 0.86 * height, 'z')
  }
  portico(s, 0, depth / 2 - porch / 2, front, porch, 0, height, 8)
}
