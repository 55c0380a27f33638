import { Facade, Roof } from '@/procgen/records'
import { corners, disc, sides, spread } from '../parts'
import { type Outline, rectangle, type Sculptor, type Shape } from '../Sculptor'

type Step = readonly [width: number, depth: number, top: number]

/** Stacks boxes, each narrower than the one below. */
function setBacks(s: Sculptor, steps: readonly Step[]): void {
  let bottom = 0
  for (const [width, depth, top] of steps) {
    s.box(0, 0, width, depth, bottom, top)
    bottom = top
  }
}

export const empireState: Shape = (s) => {
  s.paint(Facade.stone, Roof.concrete)
  setBacks(s, [
    [57, 127, 24],
    [54, 92, 80],
    [50, 78, 100],
    [46, 68, 118],
    [41, 57, 290],
    [36, 50, 306],
    [32, 42, 320],
    [20, 24, 330],
  ])
  for (const side of sides) s.box(side * 20, 0, 4, 38, 118, 306)
  for (const side of sides) for (const x of [-9, 9]) s.box(x, side * 28.6, 8, 1.6, 118, 300)
  // The mast, which was built for airships.
  s.turned(0, 0, 12, [13, 330], [11, 362], [12, 363], [11.4, 371], [6, 379], [3.4, 381])
  for (const turn of [0, 90, 180, 270]) s.at(0, 0, turn).hipped(0, 6.6, 3, 5, 330, 352, 362, 1.4)
  s.turned(0, 0, 6, [2.6, 380], [2.2, 412], [1.2, 413], [0.3, 443])
}

/** A tower under a crown of arches, one within the other, that narrows into a needle. */
export const chrysler: Shape = (s) => {
  s.paint(Facade.stone, Roof.concrete)
  setBacks(s, [
    [60, 61, 46],
    [52, 50, 66],
    [40, 46, 84],
    [33, 33, 196],
  ])
  s.box(0, 0, 35, 35, 196, 203)
  s.box(0, 0, 29, 29, 203, 228)
  for (const [x, z] of corners) s.limb(5, [[x * 17, 200, z * 17], 2.4], [[x * 21.5, 202, z * 21.5], 0.8]) // eagles
  s.paint(Facade.metal, Roof.metal)
  const tiers = [
    [29, 228, 247],
    [25, 236, 256],
    [20.6, 245, 265],
    [16, 254, 273],
    [11.4, 262, 280],
    [7, 270, 286],
  ]
  for (const [side, bottom, top] of tiers) {
    for (const turn of [0, 90]) s.at(0, 0, turn).vault(0, 0, side, 0.82 * side, bottom - 4, bottom, top)
  }
  s.turned(0, 0, 8, [5, 278], [2.6, 290], [0.3, 319])
}

/** A tower of eight tall triangles of glass. Its square top is turned against its square foot. */
export const oneWorldTrade: Shape = (s) => {
  s.paint(Facade.glass, Roof.concrete)
  const base = 30.5
  s.box(0, 0, 2 * base, 2 * base, 0, 57)
  const low = corners.map(([x, z]) => [x * base, 57, z * base] as const)
  const high = [
    [0, -1],
    [1, 0],
    [0, 1],
    [-1, 0],
  ].map(([x, z]) => [x * base, 406, z * base] as const)
  for (let i = 0; i < 4; i++) {
    const next = (i + 1) % 4
    s.face(low[i], high[i], low[next])
    s.face(low[next], high[i], high[next])
  }
  const top = high.map(([x, , z]) => [x, z] as const)
  s.prism(top, 406, 417)
  s.turned(0, 0, 20, [26, 417], [26, 422], [24, 422.4])
  s.turned(0, 0, 8, [6, 417], [4, 440], [2.4, 500], [0.4, 541])
}

export const rockefeller: Shape = (s) => {
  s.paint(Facade.stone, Roof.concrete)
  s.box(0, 0, 32, 133, 0, 40)
  for (const [depth, top] of [
    [122, 120],
    [112, 190],
    [104, 230],
    [96, 260],
  ])
    s.box(0, 0, 24, depth, 40, top)
  for (const [depth, top] of [
    [84, 150],
    [70, 215],
    [58, 245],
  ])
    s.box(0, 4, 31, depth, 40, top)
}

export const flatiron: Shape = (s) => {
  s.paint(Facade.stone, Roof.concrete)
  const wedge = (grow: number): Outline => [
    [-1.4 - grow, 28 + grow],
    [-10 - grow, -28 - grow],
    [10 + grow, -28 - grow],
    [1.4 + grow, 28 + grow],
  ]
  const ring = (y: number, grow: number) => ({ y, outline: wedge(grow) })
  s.loft([
    ring(0, 0),
    ring(14, 0),
    ring(14.6, 0.7),
    ring(16, 0.7),
    ring(16, 0),
    ring(70, 0),
    ring(70.5, 0.8),
    ring(72, 0.8),
    ring(72, 0),
    ring(82, 0),
    ring(83, 1.8),
    ring(85.4, 1.8),
    ring(85.6, 0.4),
    ring(87, 0.4),
  ])
}

export const woolworth: Shape = (s) => {
  s.box(0, 0, 46, 50, 0, 106)
  s.box(0, 10, 27, 27, 106, 174)
  s.box(0, 10, 22, 22, 174, 196)
  s.hipped(0, 10, 18, 18, 196, 208, 234, 7.8)
  s.pyramid(0, 10, 3, 3, 233, 241)
  for (const [x, z] of corners) {
    s.hipped(x * 12, 10 + z * 12, 4.4, 4.4, 106, 190, 204)
    s.hipped(x * 9, 10 + z * 9, 3, 3, 190, 206, 216)
  }
}

/** A tower of fifty storeys in the shape of an old bell tower. */
export const metLifeTower: Shape = (s) => {
  s.paint(Facade.stone, Roof.concrete)
  s.box(0, 0, 23, 26, 0, 150)
  for (const turn of [0, 90, 180, 270]) disc(s.at(0, 0, turn), 0, 112, 12.6, 8)
  s.box(0, 0, 25, 28, 150, 153)
  s.box(0, 0, 19, 22, 153, 166)
  s.hipped(0, 0, 19, 22, 166, 167, 196, 7)
  s.turned(0, 0, 8, [6, 194], [6, 203], [3, 206], [0.3, 213])
}

export const metLifeBuilding: Shape = (s) => {
  s.paint(Facade.concrete, Roof.concrete)
  const outline = (share: number): Outline =>
    [
      [-47, -8],
      [-26, -19],
      [26, -19],
      [47, -8],
      [47, 8],
      [26, 19],
      [-26, 19],
      [-47, 8],
    ].map(([x, z]) => [share * x, share * z] as const)
  s.box(0, 0, 94, 40, 0, 40)
  s.prism(outline(1), 40, 140)
  s.prism(outline(0.96), 140, 146)
  s.prism(outline(1), 146, 236)
  s.prism(outline(0.9), 236, 246)
}

/** A tower whose roof is one great slope. */
export const citigroup: Shape = (s) => {
  s.paint(Facade.metal, Roof.metal)
  for (const turn of [0, 90, 180, 270]) s.at(0, 0, turn).box(0, 20, 8, 8, 0, 35)
  s.box(0, 0, 14, 14, 0, 35)
  s.loft([
    { y: 35, outline: rectangle(0, 0, 47, 47) },
    { y: 232, outline: rectangle(0, 0, 47, 47) },
    { y: 279, outline: rectangle(0, -20, 47, 7) },
  ])
  s.face([-23.5, 35, -23.5], [23.5, 35, -23.5], [23.5, 35, 23.5], [-23.5, 35, 23.5])
}

export const oneVanderbilt: Shape = (s) => {
  s.paint(Facade.glass, Roof.metal)
  const ring = (y: number, side: number, x = 0, z = 0) => ({ y, outline: rectangle(x, z, side, side) })
  s.loft([ring(0, 51), ring(120, 47), ring(300, 38, 1, -1)])
  s.loft([ring(300, 33, -2, 2), ring(350, 27, -3, 3)])
  s.loft([ring(300, 24, 5, -5), ring(397, 11, 5, -5)])
  s.turned(5, -5, 6, [4, 394], [0.4, 427])
}

export const bankOfAmerica: Shape = (s) => {
  s.paint(Facade.glass, Roof.metal)
  s.box(0, 0, 58, 74, 0, 36)
  s.loft([
    {
      y: 36,
      outline: [
        [-28, -34],
        [10, -34],
        [10, 30],
        [-28, 30],
      ],
    },
    {
      y: 262,
      outline: [
        [-26, -30],
        [6, -26],
        [4, 20],
        [-22, 24],
      ],
    },
    {
      y: 288,
      outline: [
        [-24, -28],
        [-2, -22],
        [-2, 8],
        [-20, 14],
      ],
    },
  ])
  s.loft([
    {
      y: 36,
      outline: [
        [-6, -30],
        [28, -30],
        [28, 34],
        [-6, 34],
      ],
    },
    {
      y: 230,
      outline: [
        [-2, -22],
        [24, -26],
        [22, 26],
        [0, 28],
      ],
    },
    {
      y: 258,
      outline: [
        [2, -12],
        [20, -18],
        [18, 24],
        [2, 26],
      ],
    },
  ])
  s.turned(-13, -8, 6, [5, 270], [3, 310], [0.4, 366])
}

/** A tower with a pointed viewing platform on its side. */
export const hudsonYards: Shape = (s) => {
  s.paint(Facade.glass, Roof.metal)
  s.loft([
    { y: 0, outline: rectangle(0, 0, 54, 58) },
    { y: 330, outline: rectangle(-2, -3, 44, 42) },
    { y: 387, outline: rectangle(-12, -8, 16, 20) },
  ])
  const deck: Outline = [
    [-16, 14],
    [16, 14],
    [4, 46],
  ]
  s.loft([
    { y: 328, outline: deck.map(([x, z]) => [x, 14 + (z - 14) * 0.3] as const) },
    { y: 334, outline: deck },
    { y: 337, outline: deck },
  ])
}

/** A very thin tower that steps back on one side only. */
export const steinwayTower: Shape = (s) => {
  s.paint(Facade.glass, Roof.metal)
  for (const [i, top] of [200, 262, 306, 340, 366, 388, 406, 420, 435].entries()) {
    s.box(0, -1.2 * i, 17.4, 24 - 2.4 * i, i ? 180 : 0, top)
  }
}

export const parkAvenue432: Shape = (s) => {
  s.paint(Facade.concrete, Roof.concrete)
  s.box(0, 0, 27, 27, 0, 426)
  for (const y of [72, 126, 180, 234, 288, 342, 396]) s.box(0, 0, 27.8, 27.8, y, y + 2)
}

/** Two towers on one base. */
export const deutscheBankCenter: Shape = (s) => {
  s.paint(Facade.glass, Roof.concrete)
  s.box(0, 0, 106, 62, 0, 46)
  for (const side of sides) {
    const lean = (z: number): Outline => [
      [side * 34 - 15, -24],
      [side * 34 + 15, -24],
      [side * 34 + 15, z - side * 5],
      [side * 34 - 15, z + side * 5],
    ]
    s.prism(lean(18), 46, 212)
    s.prism(lean(8), 212, 229)
  }
}

/** A block that rises to one corner, with a court in the slope. */
export const via57: Shape = (s) => {
  s.paint(Facade.metal, Roof.metal)
  s.loft([
    { y: 0, outline: rectangle(0, 0, 94, 58) },
    { y: 18, outline: rectangle(0, 0, 94, 58) },
    {
      y: 142,
      outline: [
        [42, -29],
        [47, -29],
        [47, -23],
        [42, -23],
      ],
    },
  ])
}

export const unitedNations: Shape = (s) => {
  s.paint(Facade.glass, Roof.concrete)
  s.box(0, 0, 86, 20, 0, 150)
  for (const side of sides) s.box(side * 43.6, 0, 1.6, 22, 0, 154)
  s.box(0, 0, 70, 12, 150, 154)
  for (const y of [24, 60, 96, 146]) s.box(0, 0, 86, 21, y, y + 4)
}

export const municipalBuilding: Shape = (s) => {
  s.paint(Facade.stone, Roof.concrete)
  s.box(0, -8, 112, 34, 0, 100)
  for (const side of sides) s.box(side * 44, 10, 26, 34, 0, 100)
  s.arch(0, 22, 62, 7, 0, 22, 12, 18)
  s.box(0, -4, 34, 30, 100, 122)
  for (const x of spread(-13, 13, 2)) for (const z of [-15, 7]) s.hipped(x, z, 5, 5, 122, 131, 137)
  s.turned(0, -4, 16, [22, 122], [22, 140], [16, 141], [16, 154], [11, 156], [10, 164], [3, 168], [1, 177])
}
