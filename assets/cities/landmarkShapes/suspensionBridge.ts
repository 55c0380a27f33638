import { braces, sides } from './parts'
import type { Sculptor, Shape, Vector } from './Sculptor'

interface Suspension {
  /** Distance between the towers, metres. */
  span: number
  /** Adds one tower at x 0, around a road of the given width. The cables pass over it at half the width plus 1. */
  tower(s: Sculptor, width: number, height: number): void
}

/** A bridge that hangs from cables over two towers. The road lies at height 0. */
export const suspensionBridge =
  ({ span, tower }: Suspension): Shape =>
  (s, { width: length, depth: width, height }) => {
    s.solid()
    const saddle = 0.97 * height
    const edge = width / 2 + 1
    for (const side of sides) tower(s.at((side * span) / 2, 0), width, height)
    for (const z of [-edge, edge]) {
      s.box(0, z, length, 1, -1.6, 1.8)
      hang(s, [-span / 2, saddle, z], [span / 2, saddle, z], 4, Math.max(6, Math.round(span / 32)))
      for (const side of sides) {
        const end = (side * length) / 2
        if (length - span > 30)
          hang(s, [(side * span) / 2, saddle, z], [end, 2, z], saddle / 2 - 0.07 * (length - span), 6)
      }
    }
  }

/** Adds a cable, and ropes from it down to the road. `low`: height of the cable half way. */
function hang(s: Sculptor, from: Vector, to: Vector, low: number, pieces: number): void {
  const at = (t: number): Vector => {
    const straight = from[1] + (to[1] - from[1]) * t
    const sag = ((from[1] + to[1]) / 2 - low) * 4 * t * (1 - t)
    return [from[0] + (to[0] - from[0]) * t, Math.max(2, straight - sag), from[2]]
  }
  for (let i = 0; i < pieces; i++) {
    const [x, y, z] = at(i / pieces)
    s.beam([x, y, z], at((i + 1) / pieces), 1.1, false)
    if (i && y > 4) s.beam([x, 0, z], [x, y, z], 0.4, false)
  }
}

/** A tower of stone with two pointed passages. */
export function stoneTower(s: Sculptor, width: number, height: number): void {
  const way = s.at(0, 0, 90)
  for (const side of sides)
    way.arch((side * (width + 4)) / 4, 0, (width + 4) / 2, 14, 0, 0.82 * height, 0.36 * width, 0.62 * height)
  for (const z of [-width / 2 - 1, 0, width / 2 + 1]) s.box(0, z, 17, 5, -2, 0.8 * height)
  s.box(0, 0, 16, width + 7, 0.82 * height, 0.9 * height)
  s.box(0, 0, 18, width + 9, 0.9 * height, 0.94 * height)
  s.box(0, 0, 14, width + 5, 0.94 * height, height)
}

/** A tower of two steel legs with crossed bars between them. */
export function steelTower(s: Sculptor, width: number, height: number): void {
  const z = width / 2 + 1.4
  for (const side of sides) s.hipped(0, side * z, 7, Math.min(4.4, 0.2 * width), -2, 0.5 * height, height, 0.9)
  for (const share of [0.3, 0.62, 0.95]) s.box(0, 0, 4, 2 * z, share * height - 2.4, share * height)
  for (const [low, high] of [
    [0.3, 0.6],
    [0.62, 0.93],
  ]) {
    braces(
      s,
      [
        [0, low * height, -z],
        [0, high * height, -z],
      ],
      [
        [0, low * height, z],
        [0, high * height, z],
      ],
      1,
      1.8,
    )
  }
}
