import { length2D, type Point, type Polyline, type Rect } from '../geometry2d'
import type { RoadClass } from '../records'
import { hash01, hashInts, rngFor, valueNoise1D } from '../seededRandom'
import type { GroundCell, MainRoad } from './CityGround'

/** Metres by which an arterial wanders to either side of its straight line. */
const WOBBLE = 15

/** Direction of an arterial: V runs north to south, H west to east. */
type Family = 'V' | 'H'

interface ArterialLine {
  family: Family
  /** Number of the line, from -1. The line lies near k times the spacing of its family. */
  k: number
  /** Position across the line before it wanders, metres. */
  offset: number
  /** Hash from which the line's wandering is computed. */
  noise: number
  type: RoadClass
}

/** The land between two neighbouring lines of each family. */
export interface ArterialCell extends GroundCell {
  kVNext: number
  kHNext: number
  /** The lines along the quad's edges: north, east, south, west. */
  sides: readonly [ArterialLine, ArterialLine, ArterialLine, ArterialLine]
  /** Middle and size that the cell would have if all lines were straight and evenly spaced, metres. */
  nominal: { x: number; z: number; width: number; depth: number }
}

/**
 * Two families of gently wandering roads that cut the city into cells. Some lines are left out, so that cells differ in
 * size. The outermost lie beyond the city.
 */
export class Arterials {
  /** Spacing of the vertical lines, metres. */
  readonly Sv: number
  /** Spacing of the horizontal lines, metres. */
  readonly Sh: number
  readonly vertical: readonly ArterialLine[]
  readonly horizontal: readonly ArterialLine[]
  /** All cells, column by column from west to east, each column from north to south. */
  readonly cells: readonly ArterialCell[]

  constructor(seed: number, worldW: number, worldH: number) {
    const random = rngFor(seed, 'arterials')
    this.Sv = 430 + 220 * random()
    this.Sh = 430 + 220 * random()
    this.vertical = survivingLines(seed, 'V', this.Sv, worldW)
    this.horizontal = survivingLines(seed, 'H', this.Sh, worldH)
    this.cells = this.#cutCells()
  }

  /** The point where two arterials cross. */
  corner(v: ArterialLine, h: ArterialLine): Point {
    let x = v.offset
    let z = h.offset
    for (let round = 0; round < 3; round++) {
      x = lineAt(v, z)
      z = lineAt(h, x)
    }
    return { x, z }
  }

  cellsIn({ minX, minZ, maxX, maxZ }: Rect): ArterialCell[] {
    const padX = 0.2 * this.Sv + WOBBLE + 40
    const padZ = 0.2 * this.Sh + WOBBLE + 40
    return this.cells.filter(
      (cell) =>
        cell.kV * this.Sv - padX <= maxX &&
        cell.kVNext * this.Sv + padX >= minX &&
        cell.kH * this.Sh - padZ <= maxZ &&
        cell.kHNext * this.Sh + padZ >= minZ,
    )
  }

  /**
   * Distance from `from` along (ux, uz) to the middle of the road at an edge of the cell. The edge is straight, at the
   * distance `straight`, but the road wanders: three rounds come close enough.
   */
  reachRoad(cell: ArterialCell, edge: number, from: Point, ux: number, uz: number, straight: number): number {
    const line = cell.sides[edge]
    const towards = line.family === 'V' ? ux : uz
    let t = straight
    for (let round = 0; round < 3 && Math.abs(towards) >= 1e-6; round++) {
      t =
        line.family === 'V'
          ? (lineAt(line, from.z + uz * t) - from.x) / ux
          : (lineAt(line, from.x + ux * t) - from.z) / uz
    }
    const lost = !Number.isFinite(t) || t < 0.5 * straight || t > 2 * straight + 3 * WOBBLE
    return lost ? straight : t
  }

  /** The arterials that may cross an area, each from at least 300 m before it to 300 m behind it. */
  roadsIn(area: Rect): MainRoad[] {
    const near = (line: ArterialLine, spacing: number, min: number, max: number) => {
      const margin = 0.2 * spacing + WOBBLE + 20
      return line.k * spacing + margin >= min && line.k * spacing - margin <= max
    }
    return [
      ...this.vertical
        .filter((line) => near(line, this.Sv, area.minX, area.maxX))
        .map((line) => ({ type: line.type, points: arterialPoints(line, area.minZ, area.maxZ) })),
      ...this.horizontal
        .filter((line) => near(line, this.Sh, area.minZ, area.maxZ))
        .map((line) => ({ type: line.type, points: arterialPoints(line, area.minX, area.maxX) })),
    ]
  }

  #cutCells(): ArterialCell[] {
    const corners = this.vertical.map((v) => this.horizontal.map((h) => this.corner(v, h)))
    const cells: ArterialCell[] = []
    for (let i = 1; i < this.vertical.length; i++) {
      for (let j = 1; j < this.horizontal.length; j++) {
        const [west, east] = [this.vertical[i - 1], this.vertical[i]]
        const [north, south] = [this.horizontal[j - 1], this.horizontal[j]]
        cells.push({
          kV: west.k,
          kH: north.k,
          kVNext: east.k,
          kHNext: south.k,
          quad: [corners[i - 1][j - 1], corners[i][j - 1], corners[i][j], corners[i - 1][j]],
          sides: [north, east, south, west],
          nominal: {
            x: ((west.k + east.k) / 2) * this.Sv,
            z: ((north.k + south.k) / 2) * this.Sh,
            width: (east.k - west.k) * this.Sv,
            depth: (south.k - north.k) * this.Sh,
          },
        })
      }
    }
    return cells
  }
}

function survivingLines(seed: number, family: Family, spacing: number, extent: number): ArterialLine[] {
  const last = Math.ceil(extent / spacing) + 1
  const lines: ArterialLine[] = []
  for (let k = -1; k <= last; k++) {
    const isOuter = k === -1 || k === last
    if (!isOuter && hash01(seed, 'drop', family, k) < 0.12) continue
    lines.push({
      family,
      k,
      offset: k * spacing + 0.35 * (hash01(seed, 'off', family, k) - 0.5) * spacing,
      noise: hashInts(seed, family === 'V' ? 201 : 202, k),
      type: hash01(seed, 'class', family, k) < 0.3 ? 'primary' : 'secondary',
    })
  }
  return lines
}

/** Position across a line at a place along it: x of a vertical line at some z, z of a horizontal line at some x. */
const lineAt = (line: ArterialLine, along: number): number =>
  line.offset + WOBBLE * (2 * valueNoise1D(line.noise, along / 1200) - 1)

/** Points of a line, always at whole multiples of 300 m, so that the polylines of neighbouring areas share theirs. */
function arterialPoints(line: ArterialLine, from: number, to: number): Point[] {
  const points: Point[] = []
  for (let j = Math.floor(from / 300) - 1; j <= Math.ceil(to / 300) + 1; j++) {
    const along = 300 * j
    const across = lineAt(line, along)
    points.push(line.family === 'V' ? { x: across, z: along } : { x: along, z: across })
  }
  return points
}

/** Draws long straight trunk roads through the downtowns, right across the blocks. */
export function drawDiagonals(
  seed: number,
  tiles: number,
  worldW: number,
  worldH: number,
  downtowns: readonly Point[],
): Polyline[] {
  const random = rngFor(seed, 'diag')
  const count = tiles >= 16 ? 1 + Math.floor(3 * random()) : Math.floor(2 * random())
  const reach = length2D(worldW, worldH)
  return Array.from({ length: count }, (_, i) => {
    const { x, z } = downtowns[i % downtowns.length]
    const base = random() < 0.5 ? 0 : Math.PI / 2
    const angle = base + (random() - 0.5) * ((70 * Math.PI) / 180)
    const dx = Math.cos(angle) * reach
    const dz = Math.sin(angle) * reach
    return [
      { x: x - dx, z: z - dz },
      { x: x + dx, z: z + dz },
    ]
  })
}
