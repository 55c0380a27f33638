import {
  clipPolylineToRect,
  distance2D,
  type Point,
  type Polygon,
  pointInPolygon,
  type Rect,
} from '@/procgen/geometry2d'
import type { ShoreSegment } from '@/procgen/records'
import {
  corridor,
  grow,
  join,
  overlap,
  type Region,
  rectRegion,
  regionOf,
  simplify,
  toPoints,
  toPolygons,
} from './region'

/** How far water is grown and shrunk again, to close gaps between stretches that should touch. Metres. */
const SEAM = 2
/** Side of the squares into which water is cut, so that a point is quickly looked up. Metres. */
const SQUARE = 250
/** Squares along one side of a block. Blocks are cut from the water first, and squares from them, which is faster. */
const SQUARES_IN_BLOCK = 8

/** An area of water, or a river along a line with its width at each point, metres. */
export interface WaterBody {
  polygon?: Polygon
  line?: Point[]
  widths: number[]
}

/** Rivers, canals, lakes and the sea of a sketch, and the basins in the ground of its landmarks. */
export class Water {
  /** The water without the basins. Its shores keep streets away. */
  readonly open: Region
  readonly region: Region
  readonly #blocks = new Map<string, Region>()
  readonly #squares = new Map<string, Polygon[]>()

  constructor(water: readonly WaterBody[], basins: readonly WaterBody[] = []) {
    const drawn = join(...water.map(draw))
    const closed = grow(grow(drawn, SEAM), -SEAM)
    this.open = closed.map((path) => simplify(path, 0.8)).filter((path) => path.length > 2)
    this.region = join(this.open, ...basins.map(draw))
  }

  holds(p: Point): boolean {
    const [i, j] = [Math.floor(p.x / SQUARE), Math.floor(p.z / SQUARE)]
    const square = remember(this.#squares, i, j, () => {
      const [k, l] = [Math.floor(i / SQUARES_IN_BLOCK), Math.floor(j / SQUARES_IN_BLOCK)]
      const block = remember(this.#blocks, k, l, () => cutSquare(this.region, k, l, SQUARES_IN_BLOCK * SQUARE))
      return block.length ? toPolygons(cutSquare(block, i, j, SQUARE)) : []
    })
    return square.some((polygon) => pointInPolygon(p, polygon))
  }

  in(area: Rect): { polys: Polygon[]; shoreline: ShoreSegment[] } {
    const edges = this.region.flatMap((path) => path.map((a, i) => toPoints([a, path[(i + 1) % path.length]])))
    return {
      polys: toPolygons(overlap(this.region, rectRegion(area))),
      shoreline: edges.flatMap((edge) => clipPolylineToRect(edge, area)).map(([a, b]) => ({ a, b })),
    }
  }
}

function draw({ polygon, line, widths }: WaterBody): Region {
  if (polygon) return regionOf([polygon])
  if (!line) return []
  if (new Set(widths).size === 1) return corridor(line, widths[0] / 2)
  return join(...line.slice(1).map((b, i) => taper(line[i], b, widths[i] / 2, widths[i + 1] / 2)))
}

/** The area of a stretch of river whose width changes. */
function taper(a: Point, b: Point, reachA: number, reachB: number): Region {
  const length = distance2D(a, b)
  if (length < 0.01) return []
  const side = { x: -(b.z - a.z) / length, z: (b.x - a.x) / length }
  const at = (p: Point, reach: number) => ({ x: p.x + side.x * reach, z: p.z + side.z * reach })
  const round = (p: Point, reach: number) => corridor([p, { x: p.x + 0.01, z: p.z }], reach)
  return join(
    regionOf([[at(a, -reachA), at(b, -reachB), at(b, reachB), at(a, reachA)]]),
    round(a, reachA),
    round(b, reachB),
  )
}

const cutSquare = (region: Region, i: number, j: number, side: number): Region =>
  overlap(region, rectRegion({ minX: i * side, minZ: j * side, maxX: (i + 1) * side, maxZ: (j + 1) * side }))

function remember<Value>(known: Map<string, Value>, i: number, j: number, make: () => Value): Value {
  const key = `${i},${j}`
  const value = known.get(key) ?? make()
  known.set(key, value)
  return value
}
