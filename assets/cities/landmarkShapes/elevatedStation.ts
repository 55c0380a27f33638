import { sides, spread } from './parts'
import type { Shape } from './Sculptor'

/** A station on steel posts, with the roof of its platforms. Streets pass below it. */
export const elevatedStation: Shape = (s, { width, depth, height }) => {
  s.solid()
  const floor = 0.5 * height
  for (const z of spread(-0.46 * depth, 0.46 * depth, Math.round(depth / 14)))
    for (const side of sides) s.beam([0.42 * width * side, 0, z], [0.42 * width * side, floor - 1.4, z], 0.9, false)
  s.box(0, 0, width, depth, floor - 1.4, floor)
  for (const side of sides) s.box(0.49 * width * side, 0, 0.02 * width, depth, floor, floor + 1.4)
  s.vault(0, 0, 0.8 * width, 0.8 * depth, floor, 0.75 * height, height, 'z')
}
