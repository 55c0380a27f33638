/*
 * Draws eight Tokyo sights by adding simple solids to the sculptor that each function receives,
 * with x across the front, y up and z towards the front. The clock hall and the castle gate scale
 * with the landmark's width, depth and height, and the carousel rises with its height; the others
 * have fixed measures. Parts often reach a little into their neighbours, so that no gap shows
 * where they meet.
 */
import { Facade, Roof } from '@/procgen/records'
import { lawn } from '../garden'
import { disc, ringOfColumns, rods, sides, spread } from '../parts'
import { type Outline, rectangle, type Shape, type Vector } from '../Sculptor'
import { sweepingRoof } from '../temple'

/** A hall with a clock tower in the middle of its front. */
export const clockHall: Shape = (s, { width, depth, height }) => {
  s.paint(Facade.stone, Roof.concrete)
  const side = 0.24 * Math.min(width, depth)
  s.box(0, -0.08 * depth, width, 0.8 * depth, 0, 0.46 * height)
  s.box(0, -0.1 * depth, 0.6 * width, 0.56 * depth, 0.46 * height, 0.54 * height)
  s.box(0, 0.36 * depth, 2.2 * side, 0.22 * depth, 0, 0.56 * height)
  s.box(0, 0.34 * depth, side, side, 0, 0.94 * height)
  // The two posts stand at the front corners of the tower and alone reach the full height. They
  // share their z with the clock face below: it is the plane of the tower's front wall, so all
  // three must move together.
  for (const edge of sides) s.box(edge * 0.5 * side, 0.34 * depth + side / 2, 0.2 * side, 0.2 * side, 0, height)
  disc(s, 0, 0.82 * height, 0.34 * depth + side / 2, 0.55 * side)
}

/** A robot as large as a house. */
export const robot: Shape = (s) => {
  s.solid()
  s.box(0, 0, 9, 7, 0, 0.6)
  for (const side of sides) {
    s.hipped(side * 1.5, 0.3, 2, 3.2, 0.6, 1.4, 2.2, 0.3)
    s.limb(
      6,
      [[side * 1.5, 1.6, 0], 1.3],
      [[side * 1.5, 4, 0.1], 2.1],
      [[side * 1.3, 6, 0.2], 1.5],
      [[side * 1, 9, 0], 1.8],
    )
    s.box(side * 3.1, 0, 1.9, 2.4, 12.6, 15.4)
    s.limb(
      6,
      [[side * 3.2, 13, 0], 1.3],
      [[side * 3.5, 10.4, 0.1], 1.1],
      [[side * 3.6, 7.6, 0.6], 1.5],
      [[side * 3.6, 6.6, 0.7], 1],
    )
    s.beam([side * 0.2, 17.2, 0.8], [side * 1.7, 19.8, 0.9], 0.35)
  }
  s.loft([
    { y: 8.6, outline: rectangle(0, 0, 2.8, 2) },
    { y: 10.6, outline: rectangle(0, 0, 2.4, 1.9) },
    { y: 13, outline: rectangle(0, 0.1, 4.4, 3.2) },
    { y: 15.2, outline: rectangle(0, 0, 3.4, 2.4) },
  ])
  s.hipped(0, 0.2, 1.6, 1.8, 15.2, 17, 17.8, 0.4)
  s.box(0, -1.9, 2.8, 1.4, 11, 15.6)
}

/** A church of eight steel walls, which rise from a diamond on the ground to a cross of light in the roof. */
export const saintMarys: Shape = (s) => {
  s.paint(Facade.metal, Roof.metal).solid()
  // Even corners lie at `reach` and odd ones at `waist`, as shares of an ellipse with half axes of
  // 23 and 30. The middle of a diamond's straight edge would lie at about 0.71, so 0.68 gives
  // almost a diamond on the ground, while 0.07 pulls the odd corners in to a narrow cross at the
  // top.
  const ring = (y: number, reach: number, waist: number): { y: number; outline: Outline } => ({
    y,
    outline: spread(0, 315, 8).map((degrees, i) => {
      const angle = (degrees * Math.PI) / 180
      const share = i % 2 ? waist : reach
      return [23 * share * Math.cos(angle), 30 * share * Math.sin(angle)] as const
    }),
  })
  const top = ring(38, 0.84, 0.07)
  s.loft([ring(0, 1, 0.68), ring(9, 0.92, 0.46), ring(20, 0.87, 0.24), top], false)
  top.outline.forEach(([x, z], i) => {
    const [nx, nz] = top.outline[(i + 1) % 8]
    s.face([0, 40, 0], [nx, 38, nz], [x, 38, z])
  })
  s.pyramid(-20, 27, 3.4, 3.4, 0, 40)
}

/** A building with one long slope from the street to its top. */
export const sunplaza: Shape = (s) => {
  s.paint(Facade.concrete, Roof.concrete)
  // The back stays nearly upright, from z = -24 to -23, while the front runs from z = 24 at height
  // 14 to z = -9 at height 88. That difference makes the slope.
  s.loft([
    { y: 0, outline: rectangle(0, 0, 92, 48) },
    { y: 14, outline: rectangle(0, 0, 92, 48) },
    { y: 88, outline: rectangle(0, -16, 58, 14) },
    { y: 92, outline: rectangle(0, -16, 56, 13) },
  ])
}

/** A department store with a clock tower on its roof. */
export const wako: Shape = (s) => {
  s.paint(Facade.stone, Roof.concrete)
  s.box(0, 0, 32, 33, 0, 27)
  s.box(0, 0, 33, 34, 27, 28.4)
  s.box(0, 8, 8, 8, 28, 37)
  for (const turn of [0, 90, 180, 270]) disc(s.at(0, 8, turn), 0, 33, 4, 4.4)
  s.hipped(0, 8, 6, 6, 37, 38, 40, 2)
}

/** A roofed gate in a castle's wall. */
export const castleGate: Shape = (s, { width, depth, height }) => {
  s.solid()
  for (const side of sides)
    s.hipped(side * 0.42 * width, 0, 0.16 * width, 1.2 * depth, 0, 0.3 * height, 0.42 * height, 0.02 * width)
  for (const x of spread(-0.28, 0.28, 4)) s.beam([x * width, 0, 0], [x * width, 0.46 * height, 0], 0.05 * width)
  s.box(0, 0, 0.86 * width, 0.62 * depth, 0.42 * height, 0.66 * height)
  sweepingRoof(s, 0, 0, width, depth, 0.64 * height, height)
}

/** A museum behind a wavy wall of glass. */
export const artCenter: Shape = (s) => {
  s.paint(Facade.glass, Roof.metal)
  s.box(0, -12, 160, 44, 0, 28)
  const wave = spread(-80, 80, 41).map((x) => [x, 18 + 7 * Math.cos(x / 11)] as const)
  // The rods keep the wave's z at every height, but the glass leans back by 3 on its way up to 29.
  // So they stand about 0.2 in front of it at height 2 and 2.8 at height 27.
  for (const y of spread(2, 27, 7))
    rods(
      s,
      wave.map(([x, z]): Vector => [x, y, z]),
      0.7,
    )
  for (let i = 1; i < wave.length; i++) {
    const [[ax, az], [bx, bz]] = [wave[i - 1], wave[i]]
    s.face([ax, 0, az], [bx, 0, bz], [bx, 29, bz - 3], [ax, 29, az - 3])
    s.face([ax, 29, az - 3], [bx, 29, bz - 3], [bx, 29, 9], [ax, 29, 9])
  }
  s.turned(58, 24, 16, [17, 0], [13, 14], [17, 30], [0.3, 32])
}

/** A carousel on a lawn. */
export const carousel: Shape = (s, size) => {
  const { height } = size
  s.turned(0, 0, 16, [18, 0], [18, 0.8], [3, 0.8], [3, 0.45 * height])
  // The columns go on to 0.5 of the height, past the roof's flat underside at 0.45, so their tops
  // are hidden inside the roof.
  ringOfColumns(s, [0, 0], 16, 8, 0.5, 0.8, 0.5 * height)
  s.turned(0, 0, 16, [3, 0.45 * height], [18, 0.45 * height], [18.6, 0.6 * height], [2, 0.9 * height], [0.1, height])
  lawn(s, size)
}
