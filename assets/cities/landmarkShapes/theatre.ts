import type { Shape } from './Sculptor'

/** A theatre: the house for the audience, and a higher one over the stage. */
export const theatre: Shape = (s, { width, depth, height }) => {
  s.box(0, 0.1 * depth, width, 0.8 * depth, 0, 0.6 * height)
  s.vault(0, 0.16 * depth, 0.7 * width, 0.6 * depth, 0.6 * height, 0.66 * height, 0.84 * height, 'z')
  s.box(0, -0.35 * depth, 0.7 * width, 0.3 * depth, 0, height)
}
