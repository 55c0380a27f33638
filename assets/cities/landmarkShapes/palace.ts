import type { Shape } from './Sculptor'

/** Four wings around a court, pavilions at the corners and a raised middle to the front. */
export const palace: Shape = (s, { width, depth, height }) => {
  const wing = Math.min(0.28 * Math.min(width, depth), 22)
  const eaves = 0.68 * height
  const ridge = 0.86 * height
  for (const side of [-1, 1]) {
    s.gabled(0, side * (depth / 2 - wing / 2), width, wing, 0, eaves, ridge)
    s.gabled(side * (width / 2 - wing / 2), 0, wing, depth, 0, eaves, ridge, 'z')
    for (const end of [-1, 1]) {
      const [x, z] = [side * (width / 2 - wing / 2), end * (depth / 2 - wing / 2)]
      s.box(x, z, wing, wing, 0, 0.8 * height)
      s.pyramid(x, z, wing, wing, 0.8 * height, height)
    }
  }
  s.gabled(0, depth / 2 - wing / 2, 1.4 * wing, 1.1 * wing, 0, 0.82 * height, height, 'z')
}
