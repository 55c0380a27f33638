import { braces, corners } from './parts'
import type { Sculptor, Vector } from './Sculptor'

/** Size of an iron tower at one height. Lengths are metres. */
export interface IronLevel {
  y: number
  /** Distance from the tower's middle to the outside of a leg. */
  reach: number
  /** Width of a leg. Without it the four legs have become one shaft. */
  leg?: number
}

/** A tower of crossed bars on four legs. */
export function ironTower(s: Sculptor, levels: readonly IronLevel[], bar: number, panelHeight = 16): void {
  for (let i = 1; i < levels.length; i++) {
    const [low, high] = [levels[i - 1], levels[i]]
    const { leg } = low
    const panels = Math.max(1, Math.round((high.y - low.y) / panelHeight))
    if (leg === undefined) {
      frame(
        s,
        corners.map(([x, z]) => post([x, z], [low.reach, low.reach], low.y, [high.reach, high.reach], high.y)),
        panels,
        bar,
      )
      continue
    }
    const highLeg = high.leg ?? high.reach
    for (const corner of corners) {
      // The leg's corners in order, from the outer one.
      const around =
        corner[0] * corner[1] > 0
          ? [
              [0, 0],
              [1, 0],
              [1, 1],
              [0, 1],
            ]
          : [
              [0, 0],
              [0, 1],
              [1, 1],
              [1, 0],
            ]
      frame(
        s,
        around.map(([dx, dz]) =>
          post(
            corner,
            [low.reach - dx * leg, low.reach - dz * leg],
            low.y,
            [high.reach - dx * highLeg, high.reach - dz * highLeg],
            high.y,
          ),
        ),
        panels,
        bar,
      )
    }
  }
}

type Post = readonly [foot: Vector, head: Vector]
type Pair = readonly [number, number]

const post = ([x, z]: Pair, low: Pair, bottom: number, high: Pair, top: number): Post => [
  [x * low[0], bottom, z * low[1]],
  [x * high[0], top, z * high[1]],
]

/** Adds four posts, and crossed bars on all sides between them. */
function frame(s: Sculptor, posts: readonly Post[], panels: number, bar: number): void {
  posts.forEach((a, k) => {
    s.beam(...a, bar, false)
    braces(s, a, posts[(k + 1) % 4], panels, 0.5 * bar)
  })
}
