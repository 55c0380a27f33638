import type { Shape } from './Sculptor'

/** A long house of one height, with lifts and tanks on the roof. */
export const slab: Shape = (s, { width, depth, height }) => {
  s.box(0, 0, width, depth, 0, 0.94 * height)
  s.box(0, 0, 0.3 * width, 0.5 * depth, 0.94 * height, height)
}
