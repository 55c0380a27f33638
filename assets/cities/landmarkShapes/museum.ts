import type { Shape } from './Sculptor'

/** A broad house with columns at the front. */
export const museum: Shape = (s, { width, depth, height }) => {
  const porch = Math.min(14, 0.16 * depth)
  const walls = 0.74 * height
  s.box(0, -porch / 2, width, depth - porch, 0, walls)
  s.box(0, -porch / 2, 0.5 * width, 0.5 * depth, walls, 0.92 * height)
  const front = Math.min(0.5 * width, 60)
  const columns = 8
  for (let i = 0; i < columns; i++) {
    const x = (i / (columns - 1) - 0.5) * 0.94 * front
    s.turned(
      x,
      depth / 2 - 1.5,
      [
        [1.8, 0],
        [1.5, 0.66 * walls],
      ],
      8,
    )
  }
  s.gabled(0, depth / 2 - porch / 2, front, porch, 0.66 * walls, 0.76 * walls, height, 'z')
}
