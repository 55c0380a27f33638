import { clipPolygonToRect, distance2D, type Point, type Polygon, type Polyline, type Rect } from '../geometry2d'
import type { ShoreSegment } from '../records'
import { hashInts, rngFor, valueNoise1D } from '../seededRandom'

/** Side of the city on which the sea lies. */
const Side = { east: 0, west: 1, south: 2, north: 3 } as const

/** The sea on one side of the city, or none. Its shoreline wanders along a straight line. */
export class Coast {
  readonly mode: 'none' | 'coast'
  readonly side: number = Side.east
  /** Part of the city's extent across the shore that is land. */
  readonly shoreFrac: number = 1
  /** Metres by which the shore wanders to either side. */
  readonly shoreAmp: number = 0

  readonly #runsNorthSouth: boolean
  /** Whether the sea lies on the side of high x or high z. */
  readonly #seaIsHigh: boolean
  /** Size of the city across the shore, metres. */
  readonly #extent: number
  readonly #noise: number

  constructor(seed: number, worldW: number, worldH: number) {
    const random = rngFor(seed, 'water')
    this.mode = random() >= 0.6 ? 'coast' : 'none'
    if (this.mode === 'coast') {
      this.side = Math.floor(4 * random())
      this.shoreFrac = 0.55 + 0.25 * random()
      this.shoreAmp = Math.min(250, 0.15 * Math.min(worldW, worldH))
    }
    this.#runsNorthSouth = this.side === Side.east || this.side === Side.west
    this.#seaIsHigh = this.side === Side.east || this.side === Side.south
    this.#extent = this.#runsNorthSouth ? worldW : worldH
    this.#noise = hashInts(seed, 103)
  }

  /** Position of the shoreline, measured across the shore, at a place along it. */
  shoreCoord(along: number): number {
    const wander = this.shoreAmp * (2 * valueNoise1D(this.#noise, along / 1200) - 1)
    const land = this.#extent * this.shoreFrac + wander
    return this.#seaIsHigh ? land : this.#extent - land
  }

  /**
   * Distance to the shoreline, metres, positive on land. Measured straight across the shore, not to its nearest point.
   */
  signedDist(x: number, z: number): number {
    if (this.mode === 'none') return 1e9
    const across = this.#runsNorthSouth ? x : z
    const shore = this.shoreCoord(this.#runsNorthSouth ? z : x)
    return this.#seaIsHigh ? shore - across : across - shore
  }

  /** The pieces of a line at least 2 m from the water, with a point every 15 m or less. */
  clipToLand(line: Polyline): Polyline[] {
    if (this.mode === 'none') return [line]
    const pieces: Point[][] = []
    let piece: Point[] = []
    for (let i = 1; i < line.length; i++) {
      const a = line[i - 1]
      const b = line[i]
      const length = distance2D(a, b)
      if (length < 1e-9) continue
      const steps = Math.max(1, Math.ceil(length / 15))
      for (let step = piece.length ? 1 : 0; step <= steps; step++) {
        const p = { x: a.x + ((b.x - a.x) * step) / steps, z: a.z + ((b.z - a.z) * step) / steps }
        if (this.signedDist(p.x, p.z) > 2) {
          piece.push(p)
        } else if (piece.length) {
          pieces.push(piece)
          piece = []
        }
      }
    }
    pieces.push(piece)
    return pieces.filter((points) => points.length >= 2)
  }

  /** The sea in a rectangle, from `inset` metres off the shore, and the shoreline there. */
  waterIn(area: Rect, inset: number): { polys: Polygon[]; shoreline: ShoreSegment[] } {
    if (this.mode === 'none') return { polys: [], shoreline: [] }
    const from = (this.#runsNorthSouth ? area.minZ : area.minX) - 60
    const to = (this.#runsNorthSouth ? area.maxZ : area.maxX) + 60
    const seaward = this.#seaIsHigh ? 1 : -1
    const shore: Point[] = []
    const sea: Point[] = []
    for (let along = 30 * Math.floor(from / 30); along <= to; along += 30) {
      const across = this.shoreCoord(along)
      shore.push(this.#point(along, across))
      sea.push(this.#point(along, across + inset * seaward))
    }
    const far = this.#seaIsHigh ? this.#extent + 100000 : -100000
    sea.push(this.#point(to, far), this.#point(from, far))

    const poly = clipPolygonToRect(sea, area)
    const shoreline: ShoreSegment[] = []
    for (let i = 1; i < shore.length; i++) {
      if (isNear(shore[i - 1], area) && isNear(shore[i], area)) shoreline.push({ a: shore[i - 1], b: shore[i] })
    }
    return { polys: poly.length >= 3 ? [poly] : [], shoreline }
  }

  #point(along: number, across: number): Point {
    return this.#runsNorthSouth ? { x: across, z: along } : { x: along, z: across }
  }
}

const isNear = (p: Point, area: Rect): boolean =>
  p.x >= area.minX - 0.01 && p.x <= area.maxX + 0.01 && p.z >= area.minZ - 0.01 && p.z <= area.maxZ + 0.01
