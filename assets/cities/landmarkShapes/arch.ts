/*
 * Stacks a pierced wall, a projecting slab and a narrower top block, all as shares of the
 * landmark's size; each begins where the one below ends, at 0.74 and 0.8 of the height.
 */
import type { Shape } from './Sculptor'

/** A triumphal arch. */
export const arch: Shape = (s, { width, depth, height }) => {
  s.solid()
  s.arch(0, 0, width, 0.9 * depth, 0, 0.74 * height, 0.38 * width, 0.6 * height)
  s.box(0, 0, width, depth, 0.74 * height, 0.8 * height)
  s.box(0, 0, 0.92 * width, 0.86 * depth, 0.8 * height, height)
}
