/*
 * Builds the wheel in the x-y plane, with z as the direction out over the river. One loop adds the
 * rim, spokes and cabins segment by segment, all placed by `at`; the hub, legs and platform
 * follow.
 */
import { sides } from '../parts'
import type { Shape, Vector } from '../Sculptor'

const CABINS = 32
const RADIUS = 58
const HUB = 73

/** A wheel that hangs out over the river, held by two legs on the bank. */
export const londonEye: Shape = (s) => {
  // Turns a cabin number into a point, starting at the top. Halves fall midway between cabins, and
  // number 32 lands on 0 again, which closes the rim.
  const at = (i: number, radius: number, z: number): Vector => {
    const angle = (i / CABINS) * 2 * Math.PI
    return [Math.sin(angle) * radius, HUB + Math.cos(angle) * radius, z]
  }
  for (let i = 0; i < CABINS; i++) {
    for (const z of [-2.6, 2.6]) {
      s.beam(at(i, RADIUS, z), at(i + 1, RADIUS, z), 1, false)
      s.beam(at(i, RADIUS, z), at(i + 0.5, RADIUS - 5, 0), 0.55, false)
      s.beam(at(i + 1, RADIUS, z), at(i + 0.5, RADIUS - 5, 0), 0.55, false)
    }
    s.beam(at(i - 0.5, RADIUS - 5, 0), at(i + 0.5, RADIUS - 5, 0), 1, false)
    // Alternate spokes start at opposite ends of the hub, so they spread apart in z.
    s.beam([0, HUB, i % 2 ? 5 : -5], at(i + 0.5, RADIUS - 5, 0), 0.3, false)
    const [x, y] = at(i, RADIUS + 2.6, 0)
    s.limb(7, [[x, y, -4], 1.4], [[x, y, -2.4], 3.8], [[x, y, 2.4], 3.8], [[x, y, 4], 1.4])
  }
  s.limb(10, [[0, HUB, -15], 3.5], [[0, HUB, -6], 4.6], [[0, HUB, 6], 4.6], [[0, HUB, 8], 2.5])
  for (const side of sides) {
    s.limb(8, [[side * 29, 0, -41], 2.4], [[side * 15, 36, -27], 4.4], [[0, HUB, -13], 2.8])
    s.beam([side * 7, 0, -62], [0, HUB, -14], 0.7, false)
  }
  // The platform from which people get on.
  s.box(0, -2, 74, 13, 0, 3.2)
  s.box(0, -14, 30, 8, 0, 5.5)
}
