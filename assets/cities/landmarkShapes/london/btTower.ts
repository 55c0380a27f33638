/*
 * Turns one profile of diameters and heights into the tower, then adds open floors with dishes
 * around the thin part and a mast on top.
 */
import type { Shape } from '../Sculptor'

/** A slim shaft with dishes on open floors, below a round restaurant. */
export const btTower: Shape = (s) => {
  s.turned(
    0,
    0,
    16,
    [16, 0],
    [16, 106],
    [9, 107],
    [9, 148],
    [16, 149],
    [16, 155],
    [19, 156],
    [19, 162],
    [15, 163],
    [15, 173],
    [10, 174],
    [9, 177],
  )
  for (const y of [108, 118, 128, 138]) {
    s.turned(0, 0, 16, [17, y], [17, y + 1.4])
    for (let i = 0; i < 6; i++) {
      // `y % 4` is 0 at 108 and 128 but 2 at 118 and 138, so every other floor is turned by half a
      // gap, 30 degrees.
      const angle = ((i + (y % 4) / 4) / 6) * 2 * Math.PI
      const [x, z] = [Math.cos(angle), Math.sin(angle)]
      s.limb(8, [[x * 6, y + 5.4, z * 6], 1.5], [[x * 8.6, y + 5.4, z * 8.6], 5.4])
    }
  }
  s.turned(0, 0, 6, [3, 176], [2, 183], [0.4, 189])
}
