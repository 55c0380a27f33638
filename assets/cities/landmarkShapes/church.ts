import { corners, sides, spread } from './parts'
import type { Sculptor, Shape } from './Sculptor'

interface Front {
  /** Height of the towers' walls, as a share of the whole height. */
  walls: number
  /** Whether the towers have pointed roofs. Otherwise they have battlements with a pinnacle at each corner. */
  spires: boolean
}

/** A church in the shape of a cross, with steep roofs, lower aisles and buttresses, and two towers at the front. */
const greatChurch =
  ({ walls, spires }: Front): Shape =>
  (s, { width, depth, height }) => {
    const nave = 0.3 * width
    const side = 0.21 * width
    const ridge = (spires ? 0.4 : 0.6) * height
    const eaves = 0.72 * ridge
    s.gabled(0, -0.04 * depth, nave, 0.9 * depth, 0, eaves, ridge, 'z')
    s.gabled(0, -0.16 * depth, 0.9 * width, nave, 0, eaves, ridge)
    s.box(0, 0, 0.64 * width, 0.8 * depth, 0, 0.56 * eaves)
    s.turned(
      0,
      -0.42 * depth,
      12,
      [0.64 * width, 0],
      [0.64 * width, 0.56 * eaves],
      [0.3 * width, 0.62 * eaves],
      [0.28 * width, 0.96 * eaves],
      [0.1, ridge],
    )
    for (const end of sides) {
      const [x, z] = [end * (nave / 2 + side / 2), depth / 2 - side / 2 - 0.01 * depth]
      s.box(x, z, side, side, 0, walls * height)
      for (const [dx, dz] of corners) {
        pinnacle(
          s,
          x + (dx * side) / 2,
          z + (dz * side) / 2,
          0.2 * side,
          walls * height,
          spires ? 0.1 * height : height * (1 - walls),
        )
      }
      if (spires) {
        const rings = [
          [1.02 * side, walls * height],
          [0.94 * side, (walls + 0.09) * height],
          [0.3, height],
        ] as const
        s.turned(x, z, 8, ...rings)
      }
      for (const t of spread(-0.34, 0.3, 7)) {
        if (Math.abs(t + 0.16) < 0.1) continue
        pinnacle(s, end * 0.34 * width, t * depth, 0.035 * width, 0.6 * eaves, 0.35 * eaves)
      }
    }
    s.gabled(0, depth / 2 - 0.02 * depth, nave, 0.03 * depth, 0, 1.08 * eaves, 1.08 * ridge, 'z')
  }

function pinnacle(s: Sculptor, x: number, z: number, side: number, walls: number, tip: number): void {
  s.hipped(x, z, side, side, 0, walls + 0.3 * tip, walls + tip)
}

export const church = greatChurch({ walls: 0.9, spires: false })
export const churchWithSpires = greatChurch({ walls: 0.5, spires: true })
