import type { Shape } from './Sculptor'

/** A station: a house towards the street, and behind it the roofs over the platforms. */
export const station: Shape = (s, { width, depth, height }) => {
  if (depth < 40) {
    s.box(0, 0, width, depth, 0, height)
    return
  }
  const front = Math.min(24, 0.25 * depth)
  s.gabled(0, depth / 2 - front / 2, width, front, 0, 0.75 * height, height)
  const bays = Math.max(1, Math.round(width / 45))
  const bay = (0.94 * width) / bays
  for (let i = 0; i < bays; i++) {
    const x = (i - (bays - 1) / 2) * bay
    s.vault(x, -front / 2, bay, depth - front, 0, 0.4 * height, 0.85 * height, 'z')
  }
}
