import { Facade, Roof } from '@/procgen/records'
import { sides, spread } from './parts'
import type { Sculptor, Shape } from './Sculptor'

/** Height of the walls along the road, metres. */
const WALL = 3

/** A bridge along its width, without the road. A tall one has two towers, from which the road hangs. */
export const bridge: Shape = (s, { width, depth, height }) => {
  s.solid()
  const wide = Math.max(4, depth)
  for (const edge of [-1, 1]) s.box(0, edge * (wide / 2 - 0.4), width, 0.8, -1, WALL)
  if (height < 20) {
    const piers = Math.max(2, Math.round(width / 45))
    for (let i = 1; i < piers; i++) s.box((i / piers - 0.5) * width, 0, 5, wide + 3, -1, 0.2)
    return
  }
  for (const side of [-1, 1]) {
    const x = 0.17 * width * side
    for (const edge of [-1, 1]) {
      const z = edge * (wide / 2 + 1)
      s.box(x, z, 9, 5, -1, 0.78 * height)
      s.pyramid(x, z, 9, 5, 0.78 * height, height)
      s.beam([x, 0.66 * height, z], [side * 0.5 * width, WALL, z], 1.2)
      s.box(0, z, 0.34 * width, 2, 0.62 * height, 0.67 * height)
    }
    s.gabled(x, 0, 9, wide, 0.45 * height, 0.78 * height, 0.92 * height)
  }
}

/** A bridge that no road crosses, between low walls. */
export const footbridge: Shape = (s, { width, depth, height }) => {
  floor(s, width, depth)
  s.solid()
  for (const side of sides) s.box(0, side * (depth / 2 - 0.2), width, 0.4, -1, height)
  for (const x of spread(-0.25 * width, 0.25 * width, Math.max(1, Math.round(width / 90))))
    s.box(x, 0, 4, depth + 1, -1, 0)
}

/** Adds the floor of a bridge without a road. Below a road it would darken it, as houses darken the ground. */
export function floor(s: Sculptor, length: number, width: number): void {
  s.paint(Facade.stone, Roof.concrete).box(0, 0, length, width, -1, 0.2)
  s.paint(Facade.stone, Roof.metal)
}
