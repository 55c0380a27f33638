/*
 * Draws five sights of Paris as calls on a Sculptor, around a middle at 0, 0 and with the front
 * towards higher z. A call to `paint` sets the materials for the parts that follow, so it has to
 * come before them. Four shapes have fixed measures and ignore the landmark's size; the last one
 * scales with it.
 */
import { Facade, Roof } from '@/procgen/records'
import { corners, sides, steeple } from '../parts'
import type { Outline, Shape } from '../Sculptor'
import { rings } from '../stadium'

/** A ball of mirrors in a pond. */
export const geode: Shape = (s) => {
  s.paint(Facade.glass, Roof.glass)
  // The rings follow a sphere: 36 across at height 18, and narrower towards both ends.
  s.limb(
    24,
    [[0, 1, 0], 12],
    [[0, 4, 0], 23],
    [[0, 10, 0], 33],
    [[0, 18, 0], 36],
    [[0, 26, 0], 33],
    [[0, 32, 0], 23],
    [[0, 35, 0], 10],
    [[0, 36, 0], 0.4],
  )
}

/** A hall under a shell that stands on three points. */
export const cnit: Shape = (s) => {
  s.paint(Facade.glass, Roof.concrete)
  const feet = [90, 210, 330].map((degrees) => (degrees * Math.PI) / 180)
  // A point on the way from the middle (share 0) to a foot (share 1). The first foot stands at x
  // 0, z 70, the others at x ±90, z -56.
  const at = (foot: number, share: number, rise: number) =>
    [104 * share * Math.cos(foot), rise, 84 * share * Math.sin(foot) - 14] as const
  const steps = [1, 0.82, 0.62, 0.4, 0.2, 0]
  for (const [i, a] of feet.entries()) {
    const b = feet[(i + 1) % 3]
    for (let k = 1; k < steps.length; k++) {
      const [low, high] = [steps[k - 1], steps[k]]
      const y = (share: number) => 46 * (1 - share ** 2)
      // Half way between two feet the shell stays higher than at them, which makes the arch: at
      // share 1 the feet are at 0 and this point at 46 * (1 - 0.55²), about 32. At share 0 all
      // points meet at the top, 46.
      const edge = (share: number) => {
        const [ax, , az] = at(a, share, 0)
        const [bx, , bz] = at(b, share, 0)
        return [(ax + bx) / 2, y(share * 0.55), (az + bz) / 2] as const
      }
      s.face(at(a, low, y(low)), at(a, high, y(high)), edge(high), edge(low))
      s.face(edge(low), edge(high), at(b, high, y(high)), at(b, low, y(low)))
    }
    // Glass closes each side.
    const [p, q] = [at(a, 1, 0), at(b, 1, 0)]
    s.face(q, p, [(p[0] + q[0]) / 2, 46 * (1 - 0.55 ** 2), (p[2] + q[2]) / 2])
  }
}

/** A museum of white blocks under sails of glass. */
export const vuitton: Shape = (s) => {
  s.paint(Facade.plaster, Roof.concrete)
  for (const [x, z, width, depth, top] of [
    [-40, 0, 36, 34, 22],
    [0, -6, 40, 40, 30],
    [40, 0, 34, 36, 24],
  ])
    s.box(x, z, width, depth, 0, top)
  s.paint(Facade.glass, Roof.glass)
  const sails = [
    [-52, 8, 44, 20],
    [-24, -12, 50, 34],
    [4, 10, 56, 38],
    [26, -10, 50, 32],
    [54, 6, 40, 22],
  ]
  for (const [x, z, width, bottom] of sails) {
    const ring = (y: number, share: number, lean: number) => {
      const half = (width / 2) * share
      const outline: Outline = [
        [x - half + lean, z - 10 * share],
        [x + half + lean, z - 12 * share],
        [x + 0.8 * half + lean, z + 14 * share],
        [x - 0.8 * half + lean, z + 16 * share],
      ]
      return { y, outline }
    }
    // Each sail is 18 high and shifts by 12 towards higher x on its way up.
    s.loft([ring(bottom - 8, 0.8, -3), ring(bottom, 1, 0), ring(bottom + 6, 0.72, 4), ring(bottom + 10, 0.2, 9)])
  }
}

/** A castle: a keep behind a wall with nine towers. */
export const vincennes: Shape = (s) => {
  s.paint(Facade.stone, Roof.concrete)
  for (const side of sides) {
    s.box(side * 84, 0, 4, 320, 0, 11)
    s.box(0, side * 160, 170, 4, 0, 11)
    for (const z of [-160, -54, 54, 160]) s.box(side * 84, z, 15, 15, 0, z === 160 || z === -160 ? 24 : 20)
    s.hipped(side * 42, -104, 16, 80, 0, 14, 22, 5)
  }
  // With the eight towers of the side walls, this higher one makes nine.
  s.hipped(0, 160, 18, 20, 0, 36, 42, 4)
  s.box(-62, 0, 17, 17, 0, 50)
  for (const [x, z] of corners) s.turned(-62 + x * 9, z * 9, 12, [7, 0], [7, 52])
  for (const [x, z] of corners) s.turned(-62 + x * 22, z * 22, 8, [5, 0], [5, 15])
  for (const side of sides) {
    s.box(-62 + side * 22, 0, 2, 44, 0, 11)
    s.box(-62, side * 22, 44, 2, 0, 11)
  }
  s.gabled(44, 0, 36, 12, 0, 20, 31)
  for (const x of [28, 36, 44, 52, 60]) for (const side of sides) steeple(s, x, side * 6.4, 1.6, 0, 23, 27)
}

/** Maison de la Radio: a ring of offices, a lower one of studios, and the archive in the middle. */
export const radioHouse: Shape = (s, size) => {
  // A share given twice makes an upright wall, a height given twice a flat roof. At height 40 the
  // offices reach 31.2 and the studios 20.
  s.loft(rings(size, [1, 0], [1, 0.78], [0.8, 0.78], [0.8, 0.5], [0.5, 0.5], [0.5, 0]), false)
  s.box(0, 0, 0.2 * size.width, 0.13 * size.depth, 0, size.height)
}
