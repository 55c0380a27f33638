import type { Shape } from './Sculptor'

/** One large room under a curved roof. */
export const hall: Shape = (s, { width, depth, height }) =>
  s.vault(0, 0, width, depth, 0, 0.62 * height, height, width > depth ? 'x' : 'z')
