import type { Shape } from './Sculptor'

/** A house whose upper part is a little narrower. */
export const block: Shape = (s, { width, depth, height }) => {
  s.box(0, 0, width, depth, 0, 0.8 * height)
  s.box(0, 0, 0.86 * width, 0.86 * depth, 0.8 * height, height)
}
