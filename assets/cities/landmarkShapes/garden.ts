import type { Shape } from './Sculptor'

/** A greenhouse in the middle of a garden. */
export const garden: Shape = (s, { width, depth, height }) => {
  const house = Math.min(0.4 * width, 0.4 * depth, 40)
  s.vault(0, 0, 1.6 * house, 0.7 * house, 0, 0.4 * height, 0.8 * height)
  s.vault(0, 0, 0.6 * house, house, 0, 0.6 * height, height, 'z')
}
