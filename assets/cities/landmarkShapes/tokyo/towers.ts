/*
 * Builds seven high-rise landmarks in fixed measures, without regard to the size in the landmark's
 * record. An upper stage often starts a few metres below the top of the one under it, which keeps
 * the joint closed. The skytree and the cocoon tower each take their wall and the beams around it
 * from one source, the `skin` function and the `profile` list, so that the two stay in step.
 */
import { Facade, Roof } from '@/procgen/records'
import { corners, disc, rods, sides, spread } from '../parts'
import { ellipse, type Outline, rectangle, type Shape, type Vector } from '../Sculptor'

/** A tower on three feet that turns into a circle on the way up. */
export const skytree: Shape = (s) => {
  s.solid()
  const edges = 12
  /** Corner `k` of the outer wall at a height. */
  const skin = (k: number, y: number): readonly [number, number] => {
    const angle = ((k % edges) / edges) * 2 * Math.PI + Math.PI / 2
    const rise = Math.min(1, y / 300)
    // Distance from the centre to the edge of a triangle whose corners lie at 1. The middles of
    // its sides get 0.5 (`k` = 0, 4, 8) and its corners 1 (`k` = 2, 6, 10). The cosine falls below
    // 0.5 only by rounding, which `Math.max` catches.
    const triangle =
      0.5 /
      Math.max(
        0.5,
        Math.cos(((((angle - Math.PI / 2) / (2 * Math.PI)) * 3 + 0.5) % 1) * ((2 * Math.PI) / 3) - Math.PI / 3),
      )
    const round = 26 * (1 - rise) ** 1.25 + 13 * Math.min(1, (497 - y) / 300 + 0.55)
    // The triangle fades out as `rise` grows. On the ground `round` is 26 + 13 = 39, so corner 2
    // lies at 39 and corner 0 at 19.5. At 300 and at the last level, 340, all corners lie on a
    // circle of radius 13.
    const radius = round * (1 + (triangle - 1) * (1 - rise))
    return [radius * Math.cos(angle), radius * Math.sin(angle)]
  }
  const levels = [0, 38, 78, 120, 164, 210, 258, 306, 340]
  const outline = (y: number, share: number): Outline =>
    Array.from({ length: edges }, (_, k) => skin(k, y)).map(([x, z]) => [share * x, share * z] as const)
  s.loft(levels.map((y) => ({ y, outline: outline(y, 0.9) })))
  for (let i = 1; i < levels.length; i++) {
    const at = (k: number, y: number): Vector => {
      const [x, z] = skin(k, y)
      return [x, y, z]
    }
    for (let k = 0; k < edges; k++) {
      s.beam(at(k, levels[i - 1]), at(k, levels[i]), 1.5, false)
      // The diagonals lean one way in odd stages and the other way in even ones. Adding `edges -
      // 1` steps back one corner without a negative `k`: from 0 it gives 11.
      s.beam(at(k, levels[i - 1]), at(k + (i % 2 ? 1 : edges - 1), levels[i]), 0.9, false)
    }
  }
  s.turned(0, 0, 20, [26, 336], [37, 348], [41, 362], [40, 374], [34, 377], [20, 378])
  s.turned(0, 0, 12, [19, 376], [17, 438])
  s.turned(0, 0, 20, [18, 436], [28, 445], [30, 454], [27, 460], [13, 462])
  s.turned(0, 0, 10, [12, 460], [11, 497], [7, 498], [6.4, 560], [4, 561], [3.4, 620], [0.6, 634])
}

/** Two towers like those of a cathedral, with tops turned by 45 degrees. */
export const metropolitanGovernment: Shape = (s) => {
  s.paint(Facade.stone, Roof.concrete)
  s.box(0, 0, 108, 42, 0, 122)
  s.box(0, 0, 38, 46, 0, 144)
  for (const side of sides) {
    const x = side * 36
    s.box(x, 0, 33, 45, 0, 164)
    const tower = s.at(x, 0, 45)
    tower.box(0, 0, 26, 26, 160, 222)
    for (const [dx, dz] of corners) {
      s.box(x + dx * 12.5, dz * 12.5, 7, 7, 160, 233)
      s.box(x + dx * 12.5, dz * 12.5, 4, 4, 233, 243)
    }
    tower.box(0, 0, 18, 18, 222, 231)
  }
}

/** A tower wrapped in white threads. */
export const cocoonTower: Shape = (s) => {
  s.paint(Facade.glass, Roof.metal)
  const profile = [
    [40, 0],
    [46, 30],
    [50, 66],
    [50, 104],
    [45, 140],
    [36, 170],
    [24, 190],
    [10, 201],
    [2, 204],
  ] as const
  s.turned(0, 0, 18, ...profile)
  for (let i = 0; i < 9; i++) {
    for (const turn of sides) {
      const thread = profile.slice(0, -1).map(([diameter, y], k): Vector => {
        // Nine threads start 40 degrees apart, and each level turns them by 0.42 of that, 16.8
        // degrees. The sign of `turn` sets the direction, so the two sets cross. Half the
        // profile's diameter keeps them on the wall.
        const angle = ((i + turn * 0.42 * k) / 9) * 2 * Math.PI
        return [(diameter / 2) * Math.cos(angle), y, (diameter / 2) * Math.sin(angle)]
      })
      rods(s, thread, 1.3)
    }
  }
}

export const docomoTower: Shape = (s) => {
  s.paint(Facade.stone, Roof.concrete)
  for (const [side, top] of [
    [54, 60],
    [44, 132],
    [35, 156],
    [27, 172],
    [20, 186],
  ])
    s.box(0, 0, side, side, 0, top)
  for (const turn of [0, 90, 180, 270]) disc(s.at(0, 0, turn), 0, 164, 13.4, 13)
  s.hipped(0, 0, 13, 13, 186, 200, 214, 4.4)
  s.turned(0, 0, 6, [3, 212], [0.4, 240])
}

/** A round tower between four curved shields. */
export const moriTower: Shape = (s) => {
  s.paint(Facade.glass, Roof.concrete)
  s.prism(ellipse(0, 0, 78, 66, 24), 0, 222)
  for (const side of sides) {
    s.box(0, side * 27, 44, 16, 0, 232)
    s.box(side * 33, 0, 16, 34, 0, 229)
  }
  s.turned(0, 0, 20, [44, 222], [44, 238])
}

/** Two towers joined by bridges, with a ball of titanium between them. */
export const fujiTelevision: Shape = (s) => {
  s.paint(Facade.metal, Roof.metal)
  s.box(0, 0, 208, 38, 0, 24)
  s.box(-68, 0, 62, 34, 24, 123)
  s.box(74, 0, 50, 34, 24, 108)
  // The bridges run from x = -40 to 52 and so reach 3 into both towers, whose inner walls are at
  // -37 and 49.
  for (const y of [40, 62, 84, 104]) for (const z of [-12, 12]) s.box(6, z, 92, 6, y, y + 5)
  for (const x of spread(-30, 42, 5)) for (const z of [-12, 12]) s.beam([x, 24, z], [x, 108, z], 2.4, false)
  s.limb(
    18,
    [[14, 76, 0], 3],
    [[14, 80, 0], 20],
    [[14, 87, 0], 30],
    [[14, 93, 0], 32.5],
    [[14, 99, 0], 30],
    [[14, 106, 0], 20],
    [[14, 110, 0], 3],
  )
}

/** A conference hall of four pyramids that stand on their tips. */
export const bigSight: Shape = (s) => {
  s.paint(Facade.metal, Roof.concrete)
  for (const [x, z] of corners) {
    // Each pyramid is 46 wide around 23.5, so it ends 0.5 from the middle. The glass roof at the
    // end covers the gap of 1 where the four meet.
    const [cx, cz] = [x * 23.5, z * 23.5]
    s.loft([
      { y: 22, outline: rectangle(cx, cz, 9, 9) },
      { y: 52, outline: rectangle(cx, cz, 46, 46) },
      { y: 56, outline: rectangle(cx, cz, 46, 46) },
    ])
    s.box(cx, cz, 11, 11, 0, 30)
  }
  s.box(0, 0, 60, 60, 0, 8)
  s.paint(Facade.glass, Roof.glass)
  s.hipped(0, 0, 40, 40, 55, 56, 58, 14)
}
