/*
 * Builds the tower from the ground up in one pass: brick shaft, cornice with corner pinnacles,
 * lanterns, then the bulb. Two running values, width and y, carry the size and the foot of the
 * next part from one lantern to the next and on to the bulb. The top must lie above the brick, or
 * the upper parts would have no height.
 */
import { corners, ringOfColumns } from './parts'
import type { Sculptor } from './Sculptor'

/** A square tower of brick; on top of it open lanterns, each smaller than the one below, and a bulb with a spike. */
export function dutchSteeple(
  s: Sculptor,
  x: number,
  z: number,
  side: number,
  brick: number,
  top: number,
  lanterns = 2,
): void {
  s.box(x, z, side, side, 0, brick)
  s.box(x, z, 1.12 * side, 1.12 * side, brick, brick + 0.1 * side)
  for (const [dx, dz] of corners)
    s.hipped(
      x + 0.48 * dx * side,
      z + 0.48 * dz * side,
      0.13 * side,
      0.13 * side,
      brick,
      brick + 0.25 * side,
      brick + 0.5 * side,
    )
  // Shares the height above the brick: one part for each lantern and 0.9 for the bulb. With brick
  // to 34, top at 67 and two lanterns, a part is 33 / 2.9, about 11.4, and the lanterns start at
  // 34 and 45.4.
  const rise = (top - brick) / (lanterns + 0.9)
  let [width, y] = [0.86 * side, brick]
  for (let i = 0; i < lanterns; i++) {
    s.turned(x, z, 8, [0.62 * width, y], [0.62 * width, y + 0.7 * rise])
    // The columns stand around a thinner core and end at the same height, 0.7 of the part; the
    // roof of the lantern fills the rest.
    ringOfColumns(s, [x, z], 0.9 * width, 8, 0.13 * width, y, y + 0.7 * rise)
    s.turned(
      x,
      z,
      8,
      [1.08 * width, y + 0.7 * rise],
      [1.08 * width, y + 0.76 * rise],
      [0.86 * width, y + 0.88 * rise],
      [0.5 * width, y + rise],
    )
    // Must follow the drawing of the lantern, as it prepares the next one. After the last round
    // the bulb takes these values; a side of 11 gives widths of about 9.5, 6.1 and 3.9.
    width *= 0.64
    y += rise
  }
  // The neck starts slightly below y, so it is sunk into the roof beneath. The spike ends at top
  // itself, not at a sum of parts, and so meets the asked height exactly.
  s.turned(
    x,
    z,
    8,
    [0.5 * width, y - 0.02 * rise],
    [0.9 * width, y + 0.16 * rise],
    [0.75 * width, y + 0.3 * rise],
    [0.16 * width, y + 0.46 * rise],
    [0.1, top],
  )
}
