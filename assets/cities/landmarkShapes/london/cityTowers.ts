/*
 * Models towers in fixed metres; none of them reads the landmark's size. The glass ones set their
 * paint before adding anything, while `oneCanadaSquare` keeps the paint that `buildLandmark`
 * starts with. Within a loft, the outlines keep the same number and order of corners from level to
 * level, so each corner has its partner above. The outline helpers at the end are constants
 * declared after the shapes, which works because they are called only when a shape runs.
 */
import { Facade, Roof } from '@/procgen/records'
import { sides } from '../parts'
import { ellipse, type Outline, rectangle, type Shape, type Vector } from '../Sculptor'

/** A spire of leaning planes of glass that don't meet at the top. */
export const shard: Shape = (s) => {
  s.paint(Facade.glass, Roof.metal)
  const core = (share: number): Outline =>
    [
      [-0.34, -0.5],
      [0.34, -0.5],
      [0.5, -0.3],
      [0.5, 0.32],
      [0.32, 0.5],
      [-0.32, 0.5],
      [-0.5, 0.32],
      [-0.5, -0.3],
    ].map(([x, z]) => [x * 54 * share, z * 58 * share] as const)
  s.loft([
    { y: 0, outline: core(1) },
    { y: 245, outline: core(0.2) },
    { y: 272, outline: core(0.09) },
  ])
  // Two tips for each of the four faces, read as `2 * i + k`. The planes shrink with height and
  // `share` reaches zero near 322 metres, so a tip has to stay below that.
  const tips = [304, 286, 310, 294, 300, 282, 306, 290]
  for (const [i, turn] of [0, 90, 180, 270].entries()) {
    const front = s.at(0, 0, turn)
    for (const [k, side] of sides.entries()) {
      const tip = tips[2 * i + k]
      const at = (y: number) => {
        const share = 1 - (0.93 * y) / 300
        // At the ground each plane stands a metre outside the core, whose half width is 27 and
        // half depth 29. The quarter turns face the width, hence 28 there and 30 on the other two.
        return rectangle(side * 10.4 * share, (turn % 180 ? 28 : 30) * share, 19 * share, 0.8)
      }
      front.loft([
        { y: 0, outline: at(0) },
        { y: tip, outline: at(tip) },
      ])
    }
  }
}

/** A cone of glass with bands that wind around it. */
export const gherkin: Shape = (s) => {
  s.paint(Facade.glass, Roof.metal)
  const profile = [
    [49, 0],
    [53, 24],
    [56, 54],
    [56, 76],
    [53, 100],
    [46.5, 124],
    [37, 144],
    [26, 160],
    [15, 171],
    [6, 178],
    [0.5, 180],
  ]
  s.turned(0, 0, 24, ...profile.map(([diameter, y]) => [diameter, y] as const))
  for (let i = 0; i < 12; i++) {
    // Leaves out the last two points, so the bands end at 171 metres, before the tip gets too thin
    // for them. Each step of the profile adds 0.45 of a twelfth of a turn, 13.5 degrees, and the
    // eight steps add up to 108.
    const band = profile.slice(0, -2).map(([diameter, y], k): Vector => {
      const angle = ((i + (k * 0.9) / 2) / 12) * 2 * Math.PI
      return [(diameter / 2) * Math.cos(angle), y, (diameter / 2) * Math.sin(angle)]
    })
    for (let k = 1; k < band.length; k++) s.beam(band[k - 1], band[k], 1.7, false)
  }
}

/** A tower that grows wider towards its round top. */
export const walkieTalkie: Shape = (s) => {
  s.paint(Facade.glass, Roof.metal)
  const ring = (y: number, width: number, depth: number) => ({ y, outline: rounded(width, depth, 7) })
  s.loft([
    ring(0, 46, 30),
    ring(30, 46, 30),
    ring(70, 49, 34),
    ring(110, 54, 39),
    ring(140, 59, 43),
    ring(150, 59, 40),
    ring(156, 57, 31),
    ring(160, 53, 14),
  ])
}

/** A wedge whose front leans back, with a core of lifts behind it. */
export const cheesegrater: Shape = (s) => {
  s.paint(Facade.glass, Roof.metal)
  s.loft([
    { y: 0, outline: rectangle(0, 4, 46, 44) },
    { y: 216, outline: rectangle(0, -15.5, 46, 5) },
  ])
  s.box(0, -22, 38, 10, 0, 225)
  for (let i = 0; i <= 7; i++) {
    const y = i * 28
    // Follows the leaning front of the loft, which runs from 4 + 22 = 26 at the ground to -15.5 +
    // 2.5 = -13 at 216 metres. At 108 metres `z` is 6.5. If the loft changes, this line and the
    // upright beams have to change with it.
    const z = 26 - (39 * y) / 216
    s.beam([-23, y, z], [23, y, z], 1.1, false)
  }
  for (const x of [-23, 0, 23]) s.beam([x, 0, 26], [x, 216, -13], 1.1, false)
}

/** Three shafts around a core, the highest in the middle. */
export const bishopsgate: Shape = (s) => {
  s.paint(Facade.glass, Roof.metal)
  s.prism(cutCorners(58, 60, 14), 0, 196)
  s.prism(cutCorners(50, 48, 12), 196, 246)
  s.prism(cutCorners(40, 36, 9), 246, 278)
}

/** A tower of folded glass that ends in a sharp edge. */
export const scalpel: Shape = (s) => {
  s.paint(Facade.glass, Roof.metal)
  s.loft([
    {
      y: 0,
      outline: [
        [-20, -22],
        [20, -22],
        [20, 22],
        [-20, 22],
      ],
    },
    {
      y: 120,
      outline: [
        [-20, -22],
        [18, -22],
        [18, 14],
        [-20, 16],
      ],
    },
    {
      y: 190,
      outline: [
        [-20, -22],
        [-8, -22],
        [-9, -16],
        [-20, -14],
      ],
    },
  ])
}

/** A square shaft under a pyramid. */
export const oneCanadaSquare: Shape = (s) => {
  s.box(0, 0, 57, 57, 0, 12)
  s.prism(notched(54, 4), 12, 196)
  s.prism(notched(47, 4), 196, 204)
  s.pyramid(0, 0, 46, 46, 204, 235)
}

/**
 * Walks around the eight corners in order. `cut` has to stay below half of the shorter side, or
 * the points cross over: a width of 58 with a cut of 14 leaves a straight front of 30.
 */
const cutCorners = (width: number, depth: number, cut: number): Outline => [
  [-width / 2 + cut, -depth / 2],
  [width / 2 - cut, -depth / 2],
  [width / 2, -depth / 2 + cut],
  [width / 2, depth / 2 - cut],
  [width / 2 - cut, depth / 2],
  [-width / 2 + cut, depth / 2],
  [-width / 2, depth / 2 - cut],
  [-width / 2, -depth / 2 + cut],
]
const notched = (side: number, cut: number): Outline => cutCorners(side, side, cut)

/**
 * Pushes the quarters of a round outline apart into the four corners. In the top ring of
 * `walkieTalkie` half the depth is 7, equal to the radius, so the straight part in z shrinks to 0;
 * the `max` and `min` keep a still thinner ring within its depth.
 */
const rounded = (width: number, depth: number, radius: number): Outline =>
  ellipse(0, 0, 2, 2, 16).map(([x, z]) => [
    Math.sign(x) * (width / 2 - radius) + x * radius,
    Math.sign(z) * Math.max(0, depth / 2 - radius) + z * Math.min(radius, depth / 2),
  ])
