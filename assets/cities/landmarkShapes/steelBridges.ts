/*
 * Draws two steel bridges along x, each with a pair of equal trusses or arches just outside the
 * edges of the road. Small functions give the height of the steel at any point, and bars join the
 * points they return.
 */
import { floor } from './bridge'
import { rods, sides } from './parts'
import type { Shape, Vector } from './Sculptor'

/** A bridge of trusses that rise to a point over each pier. */
export const cantileverBridge: Shape = (s, { width: length, depth: width, height }) => {
  s.solid()
  const peaks = [-0.36, -0.2, 0.1, 0.36].map((share) => share * length)
  const top = (x: number) => {
    const near = Math.min(...peaks.map((peak) => Math.abs(peak - x)))
    // The truss is 9 high, plus 0.62 of the bridge's height at a peak. The extra fades to nothing
    // at 0.11 of the length away; without the `max`, a negative base would give NaN beyond that.
    return 9 + 0.62 * height * Math.max(0, 1 - near / (0.11 * length)) ** 1.4
  }
  const panels = 44
  for (const z of [-width / 2 - 0.6, width / 2 + 0.6]) {
    for (let i = 0; i < panels; i++) {
      const [a, b] = [(i / panels - 0.5) * length, ((i + 1) / panels - 0.5) * length]
      s.beam([a, top(a), z], [b, top(b), z], 1.5, false)
      // Odd and even panels slant in opposite directions, which makes a zigzag.
      s.beam(i % 2 ? [a, top(a), z] : [a, 0, z], i % 2 ? [b, 0, z] : [b, top(b), z], 1, false)
    }
    s.box(0, z, length, 1.2, -1.4, 1.6)
    for (const x of peaks) {
      s.hipped(x, z, 5, 3, -2, 0.6 * height, 0.8 * height, 1)
      s.pyramid(x, z, 2.4, 2.4, 0.8 * height, height)
    }
  }
}

/** A bridge for trains, which hangs from an arch between two gates of stone. */
export const archBridge: Shape = (s, { width: length, depth: width, height }) => {
  floor(s, length, width)
  s.solid()
  const at = (t: number, share: number, z: number): Vector => [
    (t - 0.5) * 0.94 * length,
    2 + (1 - (2 * t - 1) ** 2) * share * height,
    z,
  ]
  const steps = Array.from({ length: 17 }, (_, i) => i / 16)
  for (const z of [-width / 2 - 0.6, width / 2 + 0.6]) {
    s.box(0, z, length, 1.2, -1.4, 1.8)
    rods(
      s,
      steps.map((t) => at(t, 0.82, z)),
      2,
    )
    // The share changes only y, so this upper arch runs exactly 0.14 of the height above the lower
    // one.
    rods(
      s,
      steps.map((t) => [at(t, 0.92, z)[0], at(t, 0.82, z)[1] + 0.14 * height, z] as const),
      2,
    )
    for (const [i, t] of steps.entries()) {
      const [x, y] = at(t, 0.82, z)
      s.beam([x, 0, z], [x, y, z], 0.6, false)
      // The first step has no panel before it.
      if (i) s.beam(at(steps[i - 1], 0.82, z), [x, y + 0.14 * height, z], 0.9, false)
    }
  }
  for (const side of sides)
    s.at(side * 0.485 * length, 0, 90).arch(0, 0, width + 8, 9, -1, 0.6 * height, width, 0.34 * height)
}
