/*
 * Builds churches and old towers, with a body of gabled halls or blocks first and the towers after
 * it. Several hand their tower to dutchSteeple, which needs a place, a side, the height of the
 * brick and the height of the tip; the westerkerk stacks its own. Low boxes around a nave serve as
 * aisles, and gables without the 'z' argument run across the church. Except for oldTower, the
 * shapes have fixed sizes and ignore the landmark's own.
 */
import { dutchSteeple } from '../dutchSteeple'
import { corners, sides, spread } from '../parts'
import type { Shape } from '../Sculptor'

/** A church with the highest tower of the town, which ends in an emperor's crown. */
export const westerkerk: Shape = (s) => {
  s.gabled(0, -5, 14, 46, 0, 20, 29, 'z')
  for (const z of [-18, 6]) s.gabled(0, z, 28, 13, 0, 20, 28)
  s.box(0, -5, 27, 44, 0, 12)
  // The middle of the tower, shared by all its parts below. Its back face at 16.8 lies inside the
  // nave, which ends at 18.
  const z = 22
  s.box(0, z, 10.4, 10.4, 0, 44)
  // Side, bottom and top of the storeys. Thin slabs of 1 m alternate with narrower storeys, and
  // each row starts at the height where the one before it ends, so a changed height must be
  // carried into the next row.
  for (const [side, bottom, top] of [
    [11.6, 44, 45],
    [8.6, 45, 54],
    [9.8, 54, 55],
    [7, 55, 62],
    [8, 62, 63],
    [5.2, 63, 69],
  ])
    s.box(0, z, side, side, bottom, top)
  for (const [x, dz] of corners) {
    // Columns beside the two open storeys, with the same bottoms and tops as these: 45 to 54 and
    // 55 to 62. They stand just outside the walls, 4.8 against 4.3 and 3.9 against 3.5.
    s.beam([x * 4.8, 45, z + dz * 4.8], [x * 4.8, 54, z + dz * 4.8], 1.1, false)
    s.beam([x * 3.9, 55, z + dz * 3.9], [x * 3.9, 62, z + dz * 3.9], 0.9, false)
  }
  // The crown starts at 69 on the last storey, swells to 7.6 at 73.4, draws in to 1.6 at 78 and
  // ends in a spike at 85.
  s.turned(0, z, 12, [5, 69], [7, 71], [7.6, 73.4], [5.6, 76], [2.4, 77.4], [1.6, 78], [2.2, 79.4], [0.3, 85])
}

/**
 * Three halls side by side with eaves at 56% of their ridges, so 16.8 for the middle one and about
 * 12.3 for the others. Small cross gables line the outer sides, a ten-sided choir closes the back,
 * and the steeple stands at the front.
 */
export const oudeKerk: Shape = (s) => {
  for (const [x, width, top] of [
    [0, 14, 30],
    [-15, 13, 22],
    [15, 13, 22],
  ])
    s.gabled(x, -6, width, 56, 0, 0.56 * top, top, 'z')
  for (const z of spread(-28, 14, 5)) for (const side of sides) s.gabled(side * 20, z, 6, 8, 0, 9, 14)
  s.turned(0, -32, 10, [22, 0], [22, 16], [0.4, 28])
  dutchSteeple(s, 0, 30, 11, 34, 67)
}

/**
 * A nave with two cross gables over low aisles. The steeple stands off the middle, at x = 7, and
 * its back part overlaps the front end of the church.
 */
export const zuiderkerk: Shape = (s) => {
  s.gabled(0, -5, 13, 38, 0, 16, 25, 'z')
  for (const z of [-16, 6]) s.gabled(0, z, 27, 11, 0, 14, 22)
  s.box(0, -5, 26, 36, 0, 10)
  dutchSteeple(s, 7, 17, 9.6, 33, 68)
}

/**
 * A steeple without a church, scaled to the landmark; the depth is not used. Brick takes 40% of
 * the height. The side is 0.84 of the width because the cornice is 1.12 times the side: together
 * about 0.94, which stays within the width.
 */
export const oldTower: Shape = (s, { width, height }) => dutchSteeple(s, 0, 0, 0.84 * width, 0.4 * height, height)

/** A former town gate: seven towers with pointed caps. */
export const weighHouse: Shape = (s) => {
  s.hipped(0, 0, 18, 16, 0, 12, 21, 6)
  const towers = [
    [-10, 8, 7],
    [10, 8, 7],
    [-10, -8, 6.4],
    [10, -8, 6.4],
    [-3.6, 10, 4.4],
    [3.6, 10, 4.4],
    [0, -11, 5],
  ]
  // The cap grows with the tower, so all have a similar slope. A side of 7 gives a tip at 13 +
  // 10.5 = 23.5, a side of 4.4 one at 19.6.
  for (const [x, z, side] of towers)
    s.turned(x, z, 10, [side, 0], [side, 13], [1.12 * side, 13.4], [0.3, 13 + 1.5 * side])
}

/**
 * A cross-shaped church with a dome over the crossing at z = -8 and two small steeples at the
 * front.
 */
export const saintNicholas: Shape = (s) => {
  s.gabled(0, -4, 13, 48, 0, 20, 29, 'z')
  s.gabled(0, -8, 34, 13, 0, 20, 28)
  s.box(0, -4, 26, 44, 0, 12)
  // The drum starts at 24, below the ridges at 28 and 29, so that it grows out of the roofs
  // without a gap.
  s.turned(0, -8, 8, [14, 24], [14, 37], [15, 37.6], [13.4, 39])
  s.dome(0, -8, 13, 39, 8, 16)
  // The lantern starts at 46, 1 m below the top of the dome at 39 + 8 = 47, so its foot is sunk
  // into the curve.
  s.turned(0, -8, 8, [4, 46], [4, 51], [0.3, 58])
  // A single lantern instead of the usual two, as these steeples have just 17 m above their brick.
  for (const side of sides) dutchSteeple(s, side * 11, 23, 7, 27, 44, 1)
  // The gable is 15 wide and exactly fills the front between the steeples, whose inner faces lie
  // at x = 7.5.
  s.gabled(0, 25, 15, 5, 0, 21, 28, 'z')
}
