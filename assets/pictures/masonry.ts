/** Materials of the town's triangles. */
export const matter = { wall: 0, roof: 1, tower: 2, tree: 3, stone: 4 } as const
export type Matter = (typeof matter)[keyof typeof matter]

/** Middle and size of a building's ground. Metres; z points away from the viewer. */
export interface Plot {
  x: number
  z: number
  width: number
  depth: number
  /** Radians by which the building is turned about its middle. */
  turn?: number
}

type Point = readonly [x: number, y: number, z: number]

/** Triangles, each with its material. */
export class Masonry {
  /** Positions of the triangles' corners: three numbers a corner, three corners a triangle. */
  readonly corners: number[] = []
  readonly matters: Matter[] = []
  /** For each triangle the random number of its house, in [0, 1). It decides colour and lit windows. */
  readonly lots: number[] = []

  quad(a: Point, b: Point, c: Point, d: Point, of: Matter, lot: number): void {
    this.corners.push(...a, ...b, ...c, ...a, ...c, ...d)
    this.matters.push(of, of)
    this.lots.push(lot, lot)
  }

  /** Adds four walls and a flat top. */
  box(plot: Plot, from: number, to: number, of: Matter, lot: number): void {
    const foot = outline(plot, from)
    const top = outline(plot, to)
    for (let side = 0; side < 4; side++) {
      const next = (side + 1) % 4
      this.quad(foot[side], foot[next], top[next], top[side], of, lot)
    }
    this.quad(top[0], top[1], top[2], top[3], of === matter.wall ? matter.roof : of, lot)
  }

  /**
   * Adds a roof of four slopes that meet in a point, or in a ridge. `ridge`: its length as a share of the longer side.
   */
  hip({ x, z, width, depth }: Plot, from: number, to: number, lot: number, ridge = 0): void {
    const [a, b, c, d] = outline({ x, z, width, depth }, from)
    const alongX = width > depth
    const reach = (ridge * Math.max(width, depth)) / 2
    const left: Point = alongX ? [x - reach, to, z] : [x, to, z - reach]
    const right: Point = alongX ? [x + reach, to, z] : [x, to, z + reach]
    this.quad(a, b, alongX ? right : left, left, matter.roof, lot)
    this.quad(c, d, alongX ? left : right, right, matter.roof, lot)
    this.quad(b, c, right, alongX ? right : left, matter.roof, lot)
    this.quad(d, a, left, alongX ? left : right, matter.roof, lot)
  }

  /** Adds a roof whose ridge runs from side to side, so that neighbours make one long roof. */
  gable(plot: Plot, from: number, to: number, lot: number): void {
    const [a, b, c, d] = outline(plot, from)
    const left: Point = [a[0], to, plot.z]
    const right: Point = [b[0], to, plot.z]
    this.quad(a, b, right, left, matter.roof, lot)
    this.quad(c, d, left, right, matter.roof, lot)
    this.quad(d, a, left, left, matter.wall, lot)
    this.quad(b, c, right, right, matter.wall, lot)
  }

  /** Adds a round shape. `profile` lists radius and height in turn, from the ground up. */
  turned(x: number, z: number, profile: readonly number[], sides: number, lot: number): void {
    const point = (level: number, side: number): Point => {
      const angle = (2 * Math.PI * side) / sides
      const radius = profile[level]
      return [x + radius * Math.cos(angle), profile[level + 1], z + radius * Math.sin(angle)]
    }
    for (let level = 2; level < profile.length; level += 2)
      for (let side = 0; side < sides; side++)
        this.quad(
          point(level - 2, side),
          point(level - 2, side + 1),
          point(level, side + 1),
          point(level, side),
          matter.stone,
          lot,
        )
  }
}

function outline({ x, z, width, depth, turn = 0 }: Plot, y: number): Point[] {
  const cos = Math.cos(turn) / 2
  const sin = Math.sin(turn) / 2
  return [
    [x - width * cos - depth * sin, y, z + width * sin - depth * cos],
    [x + width * cos - depth * sin, y, z - width * sin - depth * cos],
    [x + width * cos + depth * sin, y, z - width * sin + depth * cos],
    [x - width * cos + depth * sin, y, z + width * sin + depth * cos],
  ]
}
