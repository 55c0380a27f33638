/*
 * Builds large Paris buildings from fixed measures, without reading the landmark's size. Paint
 * stays in force for the shapes that follow, so where stone and glass mix, the stone parts come
 * first and the change of paint just before the glazed ones. Mirrored halves are drawn in one
 * loop, with a sign that flips their coordinates.
 */
import { Facade, Roof } from '@/procgen/records'
import { colonnade, corners, disc, sides, spread } from '../parts'
import type { Shape } from '../Sculptor'

/** A former station: a vault behind a stone front, with two great clocks towards the river. */
export const orsay: Shape = (s) => {
  s.box(0, 24, 172, 16, 0, 22)
  for (const x of spread(-60, 60, 8)) s.arch(x, 34, 14, 4, 0, 18, 9, 15)
  s.vault(0, -2, 150, 38, 0, 22, 33)
  s.hipped(0, 24, 150, 12, 22, 22.4, 27, 5)
  s.box(0, -29, 172, 15, 0, 23)
  s.hipped(0, -29, 168, 12, 23, 23.4, 29, 5)
  for (const side of sides) {
    s.hipped(side * 77, 27, 18, 20, 0, 26, 33, 5)
    disc(s, side * 77, 20, 36, 8.4)
    s.gabled(side * 77, 34, 12, 6, 0, 28, 32, 'z')
  }
}

/** Halls of glass under a dome, behind a long row of columns. */
export const grandPalais: Shape = (s) => {
  s.box(0, 40, 196, 12, 0, 20)
  colonnade(s, [-92, 47], [92, 47], 44, 1.5, 2, 16)
  s.box(0, 46.6, 196, 4, 16, 19)
  s.box(0, 44, 38, 16, 0, 25)
  for (const side of sides) {
    s.box(side * 91, 42, 17, 16, 0, 24)
    s.hipped(side * 91, 42, 6, 9, 24, 26, 31, 2)
  }
  s.box(0, -32, 110, 30, 0, 18)
  s.paint(Facade.glass, Roof.metal)
  s.vault(0, 12, 192, 46, 0, 17, 33)
  // Both vaults spring from 17 and peak at 33, so their ridges cross at one height, under the dome
  // that follows.
  s.vault(0, -10, 46, 78, 0, 17, 33, 'z')
  s.turned(0, 12, 24, [50, 26], [46, 32], [38, 37], [26, 41], [12, 43], [5, 43.4], [4, 46], [0.3, 50])
  for (const x of spread(-90, 90, 19)) {
    // Positions are 10 apart, so this drops -20 to 20, where the dome, 50 wide at its foot, and
    // the crossing vault take the place of ribs.
    if (Math.abs(x) < 26) continue
    for (const z of sides) s.beam([x, 17.4, 12 + z * 23], [x, 32.8, 12 + z * 5], 0.8, false)
  }
}

/** Four towers like open books around a garden. */
export const nationalLibrary: Shape = (s) => {
  const [x, z] = [164, 84]
  for (const side of sides) {
    s.box(0, side * 80, 360, 34, 0, 7)
    s.box(side * 155, 0, 50, 130, 0, 7)
  }
  s.paint(Facade.glass, Roof.metal)
  for (const [dx, dz] of corners) {
    // The two arms of a tower overlap at its outer corner, around x = 164 and z = 84. Tops at 79
    // and 78.6 keep the overlapping roofs out of one plane, where they would flicker.
    s.box(dx * (x - 21), dz * z, 54, 15, 7, 79)
    s.box(dx * x, dz * (z - 22), 15, 56, 7, 78.6)
  }
}

export const montparnasse: Shape = (s) => {
  s.paint(Facade.glass, Roof.metal)
  const half = [
    [-31, -8],
    [-22, -13],
    [0, -16],
    [22, -13],
    [31, -8],
  ] as const
  // Negating both coordinates is a half turn, not a mirror image, so the points go on around the
  // outline in the same direction: after (31, -8) comes (31, 8), and the last point is (-31, 8).
  const outline = [...half, ...half.map(([x, z]) => [-x, -z] as const)]
  s.prism(outline, 0, 206)
  s.box(0, 0, 56, 6, 0, 207) // the joint that shows at both narrow ends
  s.box(0, 0, 40, 18, 206, 210)
  for (const side of sides) s.box(side * 30, 0, 2, 10, 0, 205)
}

/** An office block in the shape of a hollow cube. */
export const grandeArche: Shape = (s) => {
  s.paint(Facade.glass, Roof.concrete)
  // The legs cover x from 36 to 54 on both sides, so the roof block of 72 fits exactly between
  // them.
  for (const side of sides) s.box(side * 45, 0, 18, 108, 0, 110)
  s.box(0, 0, 72, 108, 92, 110)
  s.face([-36, 92, -54], [36, 92, -54], [36, 92, 54], [-36, 92, 54])
  s.box(0, 0, 72, 100, 0, 5)
  // A canopy of cloth, and the lifts.
  s.loft([
    {
      y: 20,
      outline: [
        [-26, -22],
        [26, -22],
        [30, 24],
        [-30, 24],
      ],
    },
    {
      y: 26,
      outline: [
        [-12, -10],
        [14, -14],
        [16, 14],
        [-18, 10],
      ],
    },
  ])
  for (const x of [8, 14]) s.beam([x, 5, 44], [x, 92, 44], 1.2, false)
}

/** Two curved wings that face the Eiffel Tower. */
export const chaillot: Shape = (s) => {
  for (const side of sides) {
    s.box(side * 42, -6, 34, 32, 0, 28)
    s.box(side * 42, -6, 28, 26, 28, 30)
    // Follows a quarter of an ellipse: t = 0 gives x = 58, z = -14, and t = 1.3 about x = 179, z =
    // 42.
    const at = (t: number) => [side * (58 + 126 * Math.sin(t)), 2 + 76 * (1 - Math.cos(t)) - 16] as const
    const steps = spread(0, 1.3, 9)
    for (let i = 1; i < steps.length; i++) {
      const [[ax, az], [bx, bz]] = [at(steps[i - 1]), at(steps[i])]
      const turn = (Math.atan2(bz - az, bx - ax) * 180) / Math.PI
      const piece = s.at((ax + bx) / 2, (az + bz) / 2, turn)
      // The extra 3 makes neighbouring straight pieces overlap, which covers the gaps that would
      // open at the bends.
      piece.box(0, 0, Math.hypot(bx - ax, bz - az) + 3, 16, 0, 19)
      piece.box(0, 0, Math.hypot(bx - ax, bz - az) + 3, 19, 17, 18.4)
    }
    const [x, z] = at(1.36)
    s.box(x, z, 20, 24, 0, 23)
  }
}
