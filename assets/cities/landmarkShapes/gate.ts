import type { Shape } from './Sculptor'

/** A gate: two towers, and a passage between them. */
export const gate: Shape = (s, { width, depth, height }) => {
  s.solid()
  const side = 0.34 * width
  for (const end of [-1, 1]) {
    const x = end * (width / 2 - side / 2)
    s.box(x, 0, side, depth, 0, 0.72 * height)
    s.pyramid(x, 0, side, depth, 0.72 * height, height)
  }
  s.gabled(0, 0, width - 2 * side, 0.8 * depth, 0.36 * height, 0.6 * height, 0.74 * height)
}
