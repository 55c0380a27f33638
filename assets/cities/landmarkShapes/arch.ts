import type { Shape } from './Sculptor'

/** Two piers and what they carry. */
export const arch: Shape = (s, { width, depth, height }) => {
  const pier = 0.3 * width
  for (const side of [-1, 1]) s.box(side * (width / 2 - pier / 2), 0, pier, depth, 0, 0.62 * height)
  s.box(0, 0, width, depth, 0.62 * height, 0.92 * height)
  s.box(0, 0, 0.94 * width, 0.94 * depth, 0.92 * height, height)
}
