import type { Sculptor, Vector } from './Sculptor'

/** The two sides of a symmetric shape, as factors. */
export const sides = [-1, 1] as const
export const corners = [
  [-1, -1],
  [1, -1],
  [1, 1],
  [-1, 1],
] as const

/** `count` evenly spaced values from one to another, both included. */
export const spread = (from: number, to: number, count: number): number[] =>
  Array.from({ length: count }, (_, i) => (count > 1 ? from + ((to - from) * i) / (count - 1) : (from + to) / 2))

/** Adds a row of columns between two points, with one at each end. */
export function colonnade(
  s: Sculptor,
  [ax, az]: readonly [x: number, z: number],
  [bx, bz]: readonly [x: number, z: number],
  count: number,
  thickness: number,
  bottom: number,
  top: number,
): void {
  for (const t of spread(0, 1, count)) {
    const [x, z] = [ax + (bx - ax) * t, az + (bz - az) * t]
    s.beam([x, bottom, z], [x, top, z], thickness, false)
  }
}

/** Adds columns that carry a gable, whose ridge runs to the back. `z`: the middle of its depth. */
export function portico(
  s: Sculptor,
  x: number,
  z: number,
  width: number,
  depth: number,
  bottom: number,
  top: number,
  columns = 8,
): void {
  const gable = 0.17 * width
  const beam = 0.12 * (top - gable - bottom)
  const edge = width / 2 - 0.05 * width
  const front = z + depth / 2 - 0.05 * width
  colonnade(s, [x - edge, front], [x + edge, front], columns, 0.055 * width, bottom, top - gable - beam)
  s.gabled(x, z, width, depth, top - gable - beam, top - gable, top, 'z')
  s.face(
    [x - width / 2, top - gable - beam, z - depth / 2],
    [x + width / 2, top - gable - beam, z - depth / 2],
    [x + width / 2, top - gable - beam, z + depth / 2],
    [x - width / 2, top - gable - beam, z + depth / 2],
  )
}

/** Adds a square tower under a pointed roof. */
export function steeple(
  s: Sculptor,
  x: number,
  z: number,
  side: number,
  bottom: number,
  eaves: number,
  top: number,
): void {
  s.hipped(x, z, side, side, bottom, eaves, top)
}

/** Adds slender towers in a row, with one at each end. */
export function pinnacles(
  s: Sculptor,
  from: readonly [x: number, z: number],
  to: readonly [x: number, z: number],
  count: number,
  side: number,
  bottom: number,
  top: number,
): void {
  for (const t of spread(0, 1, count)) {
    const [x, z] = [from[0] + (to[0] - from[0]) * t, from[1] + (to[1] - from[1]) * t]
    steeple(s, x, z, side, bottom, top - 2.2 * side, top)
  }
}

/** Adds bars from point to point. */
export function rods(s: Sculptor, points: readonly Vector[], thickness: number): void {
  for (let i = 1; i < points.length; i++) s.beam(points[i - 1], points[i], thickness, false)
}

/** Adds crossed bars between two posts, in panels of equal height. */
export function braces(
  s: Sculptor,
  [a, b]: readonly [from: Vector, to: Vector],
  [c, d]: readonly [from: Vector, to: Vector],
  panels: number,
  thickness: number,
): void {
  for (let i = 0; i < panels; i++) {
    const [low, high] = [i / panels, (i + 1) / panels]
    s.beam(between(a, b, low), between(c, d, high), thickness, false)
    s.beam(between(c, d, low), between(a, b, high), thickness, false)
  }
}

export const between = (a: Vector, b: Vector, t: number): Vector => [
  a[0] + (b[0] - a[0]) * t,
  a[1] + (b[1] - a[1]) * t,
  a[2] + (b[2] - a[2]) * t,
]

/** Adds a circle of columns. */
export function ringOfColumns(
  s: Sculptor,
  [x, z]: readonly [x: number, z: number],
  diameter: number,
  count: number,
  thickness: number,
  bottom: number,
  top: number,
): void {
  for (let i = 0; i < count; i++) {
    const angle = ((i + 0.5) / count) * 2 * Math.PI
    const [px, pz] = [x + (diameter / 2) * Math.cos(angle), z + (diameter / 2) * Math.sin(angle)]
    s.beam([px, bottom, pz], [px, top, pz], thickness, false)
  }
}

/** Adds a dome with ribs. */
export function ribbedDome(
  s: Sculptor,
  [x, z]: readonly [x: number, z: number],
  diameter: number,
  bottom: number,
  height: number,
  ribs: number,
): void {
  s.dome(x, z, diameter, bottom, height, 2 * ribs)
  for (let i = 0; i < ribs; i++) {
    const angle = (i / ribs) * 2 * Math.PI
    const reach = diameter / 2 + 0.2
    const rib = [0, 0.35, 0.7, 1.05, 1.35].map(
      (rise): Vector => [
        x + reach * Math.cos(rise) * Math.cos(angle),
        bottom + height * Math.sin(rise) + 0.2,
        z + reach * Math.cos(rise) * Math.sin(angle),
      ],
    )
    rods(s, rib, 0.022 * diameter)
  }
}

/** Adds a clock or a rose window: a round plate with a slanting edge, on a wall that faces the front. */
export const disc = (s: Sculptor, x: number, y: number, wall: number, diameter: number): void =>
  s.limb(16, [[x, y, wall - 0.5], diameter], [[x, y, wall + 0.1 * diameter], 0.82 * diameter])
