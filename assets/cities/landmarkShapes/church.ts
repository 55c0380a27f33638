import type { Shape } from './Sculptor'

/** Nave and transept under steep roofs, and two towers at the front. */
export const church: Shape = (s, { width, depth, height }) => {
  const nave = 0.42 * width
  const side = Math.min(0.3 * width, 14)
  const eaves = 0.4 * height
  const ridge = 0.56 * height
  s.box(0, 0, 0.72 * width, 0.86 * depth, 0, 0.22 * height)
  s.gabled(0, 0, nave, depth, 0, eaves, ridge, 'z')
  s.gabled(0, -0.12 * depth, width, nave, 0, eaves, ridge, 'x')
  for (const end of [-1, 1]) {
    s.box(end * (nave / 2 + 0.2 * side), depth / 2 - side / 2, side, side, 0, 0.9 * height)
    s.pyramid(end * (nave / 2 + 0.2 * side), depth / 2 - side / 2, side, side, 0.9 * height, height)
  }
}
