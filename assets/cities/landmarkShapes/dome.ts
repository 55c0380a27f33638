import type { Shape } from './Sculptor'

/** A broad house with a portico, and the dome on a drum above its middle. */
export const dome: Shape = (s, { width, depth, height }) => {
  const walls = 0.3 * height
  const across = 0.62 * Math.min(width, depth)
  s.box(0, 0, width, 0.62 * depth, 0, walls)
  s.box(0, 0, 0.5 * width, depth, 0, walls)
  s.turned(
    0,
    0,
    16,
    [across, walls],
    [across, 0.52 * height],
    [0.92 * across, 0.52 * height],
    [0.92 * across, 0.58 * height],
  )
  s.dome(0, 0, 0.9 * across, 0.58 * height, 0.28 * height)
  s.turned(0, 0, 16, [0.18 * across, 0.84 * height], [0.16 * across, 0.94 * height], [0.02, height])
}
