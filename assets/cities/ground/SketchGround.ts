import type { HouseStyle } from '@/procgen/buildings/closedRows'
import {
  clipPolygonToRect,
  clipPolylineToRect,
  distance2D,
  length2D,
  type Point,
  type Polygon,
  pointInPolygon,
  polygonBounds,
  type Rect,
} from '@/procgen/geometry2d'
import type { CityFrame, CityGround, GroundCell, MainRoad } from '@/procgen/ground/CityGround'
import { PLOT_INSET, ROAD_WIDTHS } from '@/procgen/planFrame'
import type { District, RoadClass, ShoreSegment } from '@/procgen/records'
import { hashList, hashPair01, rngFor } from '@/procgen/seededRandom'
import type { MapCityId } from '../landmarks'
import { type Character, characters } from './character'
import { type Cut, type CutRule, cutLand } from './cutLand'
import {
  areaOf,
  corridor,
  grow,
  join,
  overlap,
  partsOf,
  type Region,
  rectRegion,
  regionOf,
  simplify,
  subtract,
  toPoints,
  toPolygons,
} from './region'
import { readSketch, type Sketch, toPlan } from './sketch'

/** Metres of land between two stretches of water that nobody meant. */
const SEAM = 2
/** Land between a road and the water that is narrower than this stays open. Metres. */
const STRIP = 25
const THROUGH_ROAD = 'secondary'

/** Roads of the sketch have a name, those that were added have none. */
interface NamedRoad extends MainRoad {
  name: string
}

/**
 * The ground of a real city, after its sketch. What the sketch leaves between water, parks, roads and landmarks is cut
 * into quarters by through roads, and those into blocks by streets.
 */
export class SketchGround implements CityGround {
  readonly frame: CityFrame
  readonly buildingBudget = Infinity
  readonly avenueTrees?: number
  readonly sketch: Sketch
  readonly #character: Character
  readonly #grids: { area: Polygon; blocks: Omit<CutRule, 'setback'> }[]
  readonly #seed: number
  readonly #water: Region
  readonly #roads: NamedRoad[]
  readonly #cells: (GroundCell & { bounds: Rect })[] = []
  /** The water again in large squares, and in small ones for `#isWater`. */
  readonly #waterBlocks = new Map<string, Region>()
  readonly #waterSquares = new Map<string, Polygon[]>()

  constructor(readonly city: MapCityId) {
    this.sketch = readSketch(city)
    this.frame = this.sketch.frame
    this.#character = characters[city]
    this.avenueTrees = this.#character.avenueTrees
    this.#grids = (this.#character.grids ?? []).map(({ area, blocks }) => ({
      area: area.map((corner) => toPlan(this.frame, corner)),
      blocks,
    }))
    this.#seed = hashList(0, city === 'london-abridged' ? 'london' : city)
    this.#water = this.#drawWater()
    this.#roads = this.sketch.roads.flatMap((road) => this.#cutRoad(road))
    if (this.#character.quayStreets) this.#roads.push(...this.#drawQuays())
    this.#cutQuarters()
  }

  waterSignedDist(x: number, z: number): number {
    return this.#isWater({ x, z }) ? -20 : 20
  }
  densityAt(x: number, z: number): number {
    return Math.min(1, this.#heightsAt(x, z).typical / 70)
  }
  districtAt(x: number, z: number): District {
    const { typical, peak, name } = this.#heightsAt(x, z)
    if (this.#character.industry?.test(name)) return 'industrial'
    if (peak < 55) return 'residential'
    return typical > 40 ? 'downtown' : 'midrise'
  }
  parkFieldAt = () => 0
  inCentralPark = () => false

  hasTowersAt(x: number, z: number): boolean {
    const { typical, peak } = this.#heightsAt(x, z)
    const chance = peak < 55 ? 0 : Math.max(0.05, Math.min(0.85, (typical - 18) / 60))
    return hashPair01(hashList(this.#seed, 'tower'), Math.round(x), Math.round(z)) < chance
  }
  /** Towers are drawn 34 to 210 m tall. Few reach the quarter's peak. */
  heightAt(x: number, z: number, metres: number): number {
    const { typical, peak } = this.#heightsAt(x, z)
    const rank = Math.max(0, Math.min(1, (metres - 34) / 150))
    return Math.max(12, typical + Math.max(0, 0.85 * peak - typical) * rank ** 3)
  }
  housesAt(x: number, z: number): HouseStyle {
    const { typical, name } = this.#heightsAt(x, z)
    const { houses } = this.#character
    const style = houses.find(({ upTo, only }) => typical <= upTo && (!only || only.test(name)))
    return { ...(style ?? houses[0]), height: typical }
  }

  cellsIn(area: Rect): GroundCell[] {
    return this.#cells.filter(({ bounds }) => meets(bounds, area))
  }
  reachRoad = (_cell: GroundCell, _edge: number, _from: Point, _ux: number, _uz: number, t: number) => t
  roadsIn(area: Rect): NamedRoad[] {
    return this.#roads.filter(({ points }) => meets(polygonBounds(points), area))
  }
  waterIn(area: Rect): { polys: Polygon[]; shoreline: ShoreSegment[] } {
    const shoreline: ShoreSegment[] = []
    for (const path of this.#water) {
      for (const [i, a] of path.entries()) {
        const b = path[(i + 1) % path.length]
        for (const [from, to] of clipPolylineToRect(toPoints([a, b]), area)) shoreline.push({ a: from, b: to })
      }
    }
    return { polys: toPolygons(overlap(this.#water, rectRegion(area))), shoreline }
  }
  parksIn(area: Rect): Polygon[] {
    return this.sketch.parks
      .map(({ polygon }) => clipPolygonToRect(polygon, area))
      .filter((polygon) => polygon.length >= 3)
  }
  clipStreet = (points: readonly Point[]) => [points]
  isFree(footprint: Polygon): boolean {
    return !footprint.some((p) => this.#isWater(p))
  }

  /** From the middle of a main road to where blocks begin: their houses keep `PLOT_INSET` from there. */
  #setbackFrom(type: RoadClass): number {
    return ROAD_WIDTHS[type] / 2 + this.#character.pavement - PLOT_INSET
  }

  #drawWater(): Region {
    const region = join(
      ...this.sketch.water.map(({ polygon, line, widths }) => {
        if (polygon) return regionOf([polygon])
        if (!line) return []
        if (new Set(widths).size === 1) return corridor(line, widths[0] / 2)
        return join(...line.slice(1).map((b, i) => taper(line[i], b, widths[i] / 2, widths[i + 1] / 2)))
      }),
    )
    const closed = grow(grow(region, SEAM), -SEAM) // neighbouring polygons of one river
    return closed.map((path) => simplify(path, 0.8)).filter((path) => path.length > 2)
  }

  /** A road without a bridge ends at wide water, and crosses a canal. */
  #cutRoad({ name, type, points, bridge }: Sketch['roads'][number]): NamedRoad[] {
    if (bridge) return [{ name, type, points, bridge }]
    const pieces: { points: Point[]; wet: boolean }[] = []
    for (let i = 1; i < points.length; i++) {
      const [a, b] = [points[i - 1], points[i]]
      const steps = Math.max(1, Math.ceil(distance2D(a, b) / 10))
      for (let step = pieces.length ? 1 : 0; step <= steps; step++) {
        const p = { x: a.x + ((b.x - a.x) * step) / steps, z: a.z + ((b.z - a.z) * step) / steps }
        const wet = this.#isWater(p)
        const last = pieces.at(-1)
        if (last?.wet === wet) last.points.push(p)
        else pieces.push({ points: last ? [last.points[last.points.length - 1], p] : [p], wet })
      }
    }
    const roads: NamedRoad[] = []
    let open: Point[] = []
    const close = () => {
      if (open.length > 1) roads.push({ name, type, points: straighten(open) })
      open = []
    }
    for (const { points, wet } of pieces) {
      if (wet && points.length > 9) close()
      else open.push(...points)
    }
    close()
    return roads
  }

  #drawQuays(): NamedRoad[] {
    return grow(this.#water, 5.5).map((path) => ({ name: '', type: 'service', points: toPoints([...path, path[0]]) }))
  }

  #cutQuarters(): void {
    const { sketch, frame } = this
    const { tileSize, tilesX, tilesY } = frame
    const { quarters, quay } = this.#character
    const taken = join(
      grow(this.#water, quay - PLOT_INSET),
      grow(regionOf(sketch.parks.map(({ polygon }) => polygon)), 1),
      ...this.#roads.map(({ type, points }) => corridor(points, this.#setbackFrom(type))),
      ...sketch.rails.map((line) => corridor(line, 7)),
      regionOf(sketch.landmarks.filter(({ form }) => form !== 'bridge').map((place) => siteOf(place, 2))),
    )
    const world = { minX: 0, minZ: 0, maxX: tilesX * tileSize, maxZ: tilesY * tileSize }
    const random = rngFor(this.#seed, 'quarters')
    const setback = this.#setbackFrom(THROUGH_ROAD)
    const free = subtract(rectRegion(world), taken)
    for (const land of partsOf(grow(grow(free, -STRIP / 2), STRIP / 2))) {
      if (areaOf(land) < 250) continue
      const { pieces, cuts } = cutLand(land, { ...quarters, setback }, random)
      for (const { from, to } of cuts) {
        if (distance2D(from, to) > 25) this.#roads.push({ name: '', type: THROUGH_ROAD, points: [from, to] })
      }
      for (const piece of pieces) if (areaOf(piece) > 250) this.#cells.push(this.#toCell(piece))
    }
  }

  #toCell(land: Region): GroundCell & { bounds: Rect } {
    const quad = toPoints(land[0])
    const bounds = polygonBounds(quad)
    const kV = Math.round((bounds.minX + bounds.maxX) / 2)
    const kH = Math.round((bounds.minZ + bounds.maxZ) / 2)
    let plan: GroundCell['plan']
    const layOut = () => this.#cutBlocks(land, kV, kH)
    return {
      kV,
      kH,
      quad,
      bounds,
      get plan() {
        plan ??= layOut()
        return plan
      },
    }
  }

  #cutBlocks(land: Region, kV: number, kH: number): NonNullable<GroundCell['plan']> {
    const random = rngFor(this.#seed, 'blocks', kV, kH)
    const grid = this.#grids.find(({ area }) => pointInPolygon({ x: kV, z: kH }, area))
    const { pieces, cuts } = cutLand(land, { ...(grid ?? this.#character).blocks, setback: 0 }, random)
    return {
      streets: cuts.map(({ from, to, rank }: Cut) => ({ rank, points: [from, to] })),
      blocks: pieces
        .filter((piece) => areaOf(piece) > 300)
        .map(([outline]) => toPoints(simplify(outline, 2)))
        .filter((block) => block.length > 2),
    }
  }

  /** Heights, and the name of the quarter that has most to say about them. */
  #heightsAt(x: number, z: number): { typical: number; peak: number; name: string } {
    let { typical, peak } = this.sketch.base
    let name = ''
    for (const zone of this.sketch.zones) {
      const away = length2D(zone.x - x, zone.z - z) / zone.radius
      const share = Math.max(0, Math.min(1, (1.25 - away) / 0.4))
      typical += (zone.typical - typical) * share
      peak += (zone.peak - peak) * share
      if (share >= 0.5) name = zone.name
    }
    return { typical, peak, name }
  }

  #isWater(p: Point): boolean {
    const [i, j] = [Math.floor(p.x / WATER_SQUARE), Math.floor(p.z / WATER_SQUARE)]
    const key = `${i},${j}`
    let near = this.#waterSquares.get(key)
    if (!near) {
      const column = clipToSquare(
        this.#water,
        8 * WATER_SQUARE,
        Math.floor(i / 8),
        Math.floor(j / 8),
        this.#waterBlocks,
      )
      near = toPolygons(clipToSquare(column, WATER_SQUARE, i, j))
      this.#waterSquares.set(key, near)
    }
    return near.some((polygon) => pointInPolygon(p, polygon))
  }
}

/** Metres. */
const WATER_SQUARE = 250

function clipToSquare(region: Region, side: number, i: number, j: number, known?: Map<string, Region>): Region {
  const key = `${i},${j}`
  const area = { minX: i * side, minZ: j * side, maxX: (i + 1) * side, maxZ: (j + 1) * side }
  const clipped = known?.get(key) ?? (region.length ? overlap(region, rectRegion(area)) : region)
  known?.set(key, clipped)
  return clipped
}

/** The land under a landmark, with some metres around it. */
export function siteOf(
  { x, z, width, depth, heading }: Point & { width: number; depth: number; heading: number },
  margin: number,
): Polygon {
  const turn = (heading * Math.PI) / 180
  const [w, d] = [width / 2 + margin, depth / 2 + margin]
  return [
    [-w, -d],
    [w, -d],
    [w, d],
    [-w, d],
  ].map(([a, b]) => ({
    x: x + a * Math.cos(turn) - b * Math.sin(turn),
    z: z + a * Math.sin(turn) + b * Math.cos(turn),
  }))
}

/** A stretch of river that grows wider or narrower. */
function taper(a: Point, b: Point, reachA: number, reachB: number): Region {
  const length = distance2D(a, b)
  if (length < 0.01) return []
  const side = { x: -(b.z - a.z) / length, z: (b.x - a.x) / length }
  const at = (p: Point, reach: number) => ({ x: p.x + side.x * reach, z: p.z + side.z * reach })
  return join(
    regionOf([[at(a, -reachA), at(b, -reachB), at(b, reachB), at(a, reachA)]]),
    corridor([a, { x: a.x + 0.01, z: a.z }], reachA),
    corridor([b, { x: b.x + 0.01, z: b.z }], reachB),
  )
}

/** Without points in the middle of a straight. */
const straighten = (points: Point[]): Point[] =>
  points.filter((p, i) => {
    const [a, b] = [points[i - 1], points[i + 1]]
    return !a || !b || Math.abs((b.x - a.x) * (p.z - a.z) - (b.z - a.z) * (p.x - a.x)) > 0.05 * distance2D(a, b)
  })

const meets = (a: Rect, b: Rect): boolean =>
  a.minX <= b.maxX && a.maxX >= b.minX && a.minZ <= b.maxZ && a.maxZ >= b.minZ
