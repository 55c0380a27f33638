import type { GeometryAccumulator } from '@/procgen/meshes/GeometryAccumulator'
import { Facade, type Roof } from '@/procgen/records'

/** Size of a landmark in metres. `width` is that of its front. */
export interface Size {
  width: number
  depth: number
  height: number
}

/** Builds a landmark of one kind with a `Sculptor`. */
export type Shape = (s: Sculptor, size: Size) => void

/** The corners of an outline. They turn from +x towards +z. */
export type Outline = readonly (readonly [x: number, z: number])[]
export type Vector = readonly [x: number, y: number, z: number]

export const rectangle = (x: number, z: number, width: number, depth: number): Outline => [
  [x - width / 2, z - depth / 2],
  [x + width / 2, z - depth / 2],
  [x + width / 2, z + depth / 2],
  [x - width / 2, z + depth / 2],
]

export const ellipse = (x: number, z: number, width: number, depth = width, sides = 16): Outline =>
  Array.from({ length: sides }, (_, i) => {
    const angle = ((i + 0.5) / sides) * 2 * Math.PI
    return [x + (Math.cos(angle) * width) / 2, z + (Math.sin(angle) * depth) / 2] as const
  })

/**
 * The game draws a roof on faces whose normal points up by more than this. Steeper ones are walls, some with windows.
 */
const ROOF = 0.7

/**
 * Builds a landmark in coordinates of its own: metres from its middle, y up from the ground, z towards a person who
 * stands before the front, x to that person's right.
 */
export class Sculptor {
  readonly #right: readonly [number, number]
  readonly #front: readonly [number, number]
  /** Which walls have windows: those with room for them, all, or none. */
  #windows: 'fitting' | 'all' | 'none' = 'fitting'

  /** `heading`: direction of the front, degrees clockwise from north. */
  constructor(
    readonly out: GeometryAccumulator,
    readonly x: number,
    readonly z: number,
    readonly heading: number,
  ) {
    const angle = (heading * Math.PI) / 180
    this.#front = [Math.sin(angle), -Math.cos(angle)]
    this.#right = [-Math.cos(angle), -Math.sin(angle)]
  }

  /** Sets the look of everything that is built from here on. */
  paint(facade: Facade, roof: Roof, seed = 0.5): this {
    this.out.setUv1(facade + seed, roof + 0.25)
    this.#windows = facade === Facade.glass ? 'all' : 'fitting'
    return this
  }

  /** Leaves windows out of all walls that are built from here on. */
  solid(): this {
    this.#windows = 'none'
    return this
  }

  /** Coordinates for a part with a middle and a front of its own. `turn`: degrees clockwise as seen from above. */
  at(x: number, z: number, turn = 0): Sculptor {
    const [worldX, , worldZ] = this.#toWorld([x, 0, z])
    const part = new Sculptor(this.out, worldX, worldZ, this.heading + turn)
    part.#windows = this.#windows
    return part
  }

  /** Adds walls through outlines with equally many corners, from the lowest to the highest, and a lid. */
  loft(rings: readonly { y: number; outline: Outline }[], lid = true): void {
    for (let k = 1; k < rings.length; k++) {
      const [low, high] = [rings[k - 1], rings[k]]
      low.outline.forEach(([ax, az], i) => {
        const next = (i + 1) % low.outline.length
        const [bx, bz] = low.outline[next]
        const [cx, cz] = high.outline[next]
        const [dx, dz] = high.outline[i]
        this.face([ax, low.y, az], [dx, high.y, dz], [cx, high.y, cz], [bx, low.y, bz])
      })
    }
    const top = rings[rings.length - 1]
    if (lid) this.face(...top.outline.toReversed().map(([x, z]): Vector => [x, top.y, z]))
  }

  prism(outline: Outline, bottom: number, top: number): void {
    this.loft([
      { y: bottom, outline },
      { y: top, outline },
    ])
  }

  box(x: number, z: number, width: number, depth: number, bottom: number, top: number): void {
    this.prism(rectangle(x, z, width, depth), bottom, top)
  }

  /** Adds a round shape by its diameters at several heights. */
  turned(x: number, z: number, sides: number, ...profile: (readonly [diameter: number, y: number])[]): void {
    this.loft(
      profile.map(([diameter, y]) => ({ y, outline: ellipse(x, z, Math.max(0.02, diameter), undefined, sides) })),
    )
  }

  /** Adds the upper half of a ball, or of an egg. */
  dome(x: number, z: number, diameter: number, bottom: number, height: number, sides = 20): void {
    const steps = 7
    const profile = Array.from({ length: steps + 1 }, (_, i) => {
      const angle = (i / steps) * (Math.PI / 2)
      return [diameter * Math.cos(angle), bottom + height * Math.sin(angle)] as const
    })
    this.turned(x, z, sides, ...profile)
  }

  /** Adds four slopes that meet in a point. */
  pyramid(x: number, z: number, width: number, depth: number, bottom: number, top: number): void {
    this.loft([
      { y: bottom, outline: rectangle(x, z, width, depth) },
      { y: top, outline: rectangle(x, z, 0.05, 0.05) },
    ])
  }

  /** Adds a house with a ridge along x, or along z. */
  gabled(
    x: number,
    z: number,
    width: number,
    depth: number,
    bottom: number,
    eaves: number,
    ridge: number,
    along: 'x' | 'z' = 'x',
  ): void {
    const outline = rectangle(x, z, width, depth)
    const top = along === 'x' ? rectangle(x, z, width, 0.05) : rectangle(x, z, 0.05, depth)
    this.loft([
      { y: bottom, outline },
      { y: eaves, outline },
      { y: ridge, outline: top },
    ])
  }

  /**
   * Adds walls under a roof with four slopes. It ends in a ridge, or in a flat top if `inset` is smaller than by
   * default.
   */
  hipped(
    x: number,
    z: number,
    width: number,
    depth: number,
    bottom: number,
    eaves: number,
    top: number,
    inset = Math.min(width, depth) / 2 - 0.03,
  ): void {
    const outline = rectangle(x, z, width, depth)
    this.loft([
      { y: bottom, outline },
      { y: eaves, outline },
      { y: top, outline: rectangle(x, z, width - 2 * inset, depth - 2 * inset) },
    ])
  }

  /** Adds a wall along x with a round-headed passage through it along z. */
  arch(
    x: number,
    z: number,
    width: number,
    depth: number,
    bottom: number,
    top: number,
    opening: number,
    crown: number,
  ): void {
    const steps = 6
    const half = opening / 2
    const spring = Math.max(bottom, crown - half)
    const [back, front] = [z - depth / 2, z + depth / 2]
    const curve = Array.from({ length: steps + 1 }, (_, i): [number, number] => {
      const angle = (i / steps) * Math.PI
      return [x - half * Math.cos(angle), spring + (crown - spring) * Math.sin(angle)]
    })
    for (let i = 0; i < steps; i++) {
      const [[ax, ay], [bx, by]] = [curve[i], curve[i + 1]]
      this.face([ax, ay, front], [bx, by, front], [bx, top, front], [ax, top, front])
      this.face([bx, by, back], [ax, ay, back], [ax, top, back], [bx, top, back])
      this.face([ax, ay, back], [bx, by, back], [bx, by, front], [ax, ay, front])
    }
    this.face([x - half, top, front], [x + half, top, front], [x + half, top, back], [x - half, top, back])
    const pier = (width - opening) / 2
    for (const side of [-1, 1]) this.box(x + side * (half + pier / 2), z, pier, depth, bottom, top)
  }

  /** Adds half a tube that lies along x, or along z, on walls of height `eaves`. */
  vault(
    x: number,
    z: number,
    width: number,
    depth: number,
    bottom: number,
    eaves: number,
    top: number,
    along: 'x' | 'z' = 'x',
  ): void {
    const steps = 4
    const rings = Array.from({ length: steps + 1 }, (_, i) => {
      const angle = (i / steps) * (Math.PI / 2)
      const share = Math.max(0.01, Math.cos(angle))
      const outline = along === 'x' ? rectangle(x, z, width, depth * share) : rectangle(x, z, width * share, depth)
      return { y: eaves + (top - eaves) * Math.sin(angle), outline }
    })
    this.loft([{ y: bottom, outline: rectangle(x, z, width, depth) }, ...rings])
  }

  /** Adds a square bar between two points. Its ends can be left out where other parts hide them. */
  beam(from: Vector, to: Vector, thickness: number, ends = true): void {
    const along = unit(minus(to, from))
    const side = unit(cross(along, Math.abs(along[1]) > 0.9 ? [1, 0, 0] : [0, 1, 0]))
    const up = cross(side, along)
    const corners = [
      [-1, -1],
      [1, -1],
      [1, 1],
      [-1, 1],
    ].map(([a, b]): Vector => plus(scaled(side, (a * thickness) / 2), scaled(up, (b * thickness) / 2)))
    corners.forEach((a, i) => {
      const b = corners[(i + 1) % 4]
      this.face(plus(from, b), plus(from, a), plus(to, a), plus(to, b))
    })
    if (!ends) return
    this.face(...corners.toReversed().map((corner) => plus(to, corner)))
    this.face(...corners.map((corner) => plus(from, corner)))
  }

  /** Adds a bent tube through points, with a diameter at each. */
  limb(ringSides: number, ...path: (readonly [at: Vector, diameter: number])[]): void {
    const rings = path.map(([at, diameter], i) => {
      const along = unit(minus(path[Math.min(i + 1, path.length - 1)][0], path[Math.max(i - 1, 0)][0]))
      const side = unit(cross(along, Math.abs(along[1]) > 0.9 ? [0, 0, 1] : [0, 1, 0]))
      const up = cross(side, along)
      return Array.from({ length: ringSides }, (_, k) => {
        const angle = (k / ringSides) * 2 * Math.PI
        const across = scaled(side, (Math.cos(angle) * diameter) / 2)
        return plus(at, plus(across, scaled(up, (Math.sin(angle) * diameter) / 2)))
      })
    })
    for (let i = 1; i < rings.length; i++) {
      const [low, high] = [rings[i - 1], rings[i]]
      low.forEach((a, k) => {
        const next = (k + 1) % ringSides
        this.face(a, high[k], high[next], low[next])
      })
    }
    this.face(...rings[0])
    this.face(...rings[rings.length - 1].toReversed())
  }

  /** Adds a flat convex face, seen from the side on which its corners turn counter-clockwise. */
  face(...corners: Vector[]): void {
    const points = corners.map((corner) => this.#toWorld(corner))
    const normal = faceNormal(points)
    if (!normal) return
    const isRoof = normal[1] > ROOF
    const toFront = Math.abs(normal[0] * this.#front[0] + normal[2] * this.#front[1])
    const toSide = Math.abs(normal[0] * this.#right[0] + normal[2] * this.#right[1])
    const isPlain = !isRoof && this.#windows !== 'all' && (this.#windows === 'none' || !hasWindows(points, normal))
    const first = this.out.vertexCount
    points.forEach(([x, y, z], i) => {
      const [lx, , lz] = corners[i]
      const along = toFront > 0.7 ? lx : lz
      // Slopes to the side swap both coordinates, because the seams of a roof run down.
      const roof = toSide > toFront + 0.01 ? [lz / 10, lx / 10] : [lx / 10, lz / 10]
      const [u, v] = isPlain ? [0, 0] : isRoof ? roof : [along / 3, y / 3.5]
      this.out.addVertex(x, y, z, ...normal, u, v)
    })
    for (let i = first + 2; i < this.out.vertexCount; i++) this.out.addTriangle(first, i - 1, i)
  }

  #toWorld([x, y, z]: Vector): Vector {
    const [rx, rz] = this.#right
    const [fx, fz] = this.#front
    return [this.x + x * rx + z * fx, y, this.z + x * rz + z * fz]
  }
}

const plus = (a: Vector, b: Vector): Vector => [a[0] + b[0], a[1] + b[1], a[2] + b[2]]
const minus = (a: Vector, b: Vector): Vector => [a[0] - b[0], a[1] - b[1], a[2] - b[2]]
const scaled = ([x, y, z]: Vector, by: number): Vector => [x * by, y * by, z * by]
const cross = (a: Vector, b: Vector): Vector => [
  a[1] * b[2] - a[2] * b[1],
  a[2] * b[0] - a[0] * b[2],
  a[0] * b[1] - a[1] * b[0],
]
const unit = (a: Vector): Vector => scaled(a, 1 / (Math.hypot(...a) || 1))

/** Whether a wall has windows: it has to be upright, with room for one. */
function hasWindows(points: readonly Vector[], normal: Vector): boolean {
  const along = points.map(([x, , z]) => x * normal[2] - z * normal[0])
  const heights = points.map(([, y]) => y)
  const spans = [along, heights].map((values) => Math.max(...values) - Math.min(...values))
  return Math.abs(normal[1]) < 0.05 && Math.min(...spans) > 3.2
}

/** The normal of a face, or null if it has no area. Corners that coincide don't matter. */
function faceNormal(points: readonly Vector[]): Vector | null {
  let sum: Vector = [0, 0, 0]
  for (let i = 2; i < points.length; i++)
    sum = plus(sum, cross(minus(points[i - 1], points[0]), minus(points[i], points[0])))
  return Math.hypot(...sum) < 1e-4 ? null : unit(sum)
}
