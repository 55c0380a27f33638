import {
  clipPolygonToRect,
  distance2D,
  lerpPoint,
  meets,
  type Point,
  type Polygon,
  pointInPolygon,
  polygonBounds,
  polygonCentroid,
  type Rect,
} from '@/procgen/geometry2d'
import type { CityFrame, CityGround, GroundCell, HouseStyle } from '@/procgen/ground/CityGround'
import { PLOT_INSET, ROAD_WIDTHS } from '@/procgen/planFrame'
import type { District, ParkPath, RoadClass, ShoreSegment } from '@/procgen/records'
import { hashList, hashPair01, rngFor } from '@/procgen/seededRandom'
import { type MapCityId, sketchOf } from '../landmarks'
import { characters } from './characters'
import type { Character } from './characters/Character'
import { type Cut, type CutRule, cutLand } from './cutLand'
import { heightsAt } from './heights'
import { siteOf } from './landmarkSite'
import { cutRoad, drawQuays, type NamedRoad } from './mainRoads'
import { layWalks, type Walk } from './parkWalks'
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
import { Water } from './Water'

/** Land narrower than this, such as between a road and the water, gets no streets and houses. Metres. */
const STRIP = 25
const THROUGH_ROAD = 'secondary'
/** Names of the industrial quarters in the sketches. */
const INDUSTRY = /industry|Westpoort|entrepôts|港湾/
/** Width of footpaths in parks, metres. */
const PATH_WIDTH = 4.5
const YARDS = { long: 240, wide: 130, skew: 0 }

/**
 * The ground of a real city, made from its sketch. The land between water, parks, roads and landmarks is cut into
 * quarters by through roads, and these into blocks by streets.
 */
export class SketchGround implements CityGround {
  readonly frame: CityFrame
  readonly buildingBudget = Infinity
  readonly roofFeatureBudget?: number
  readonly avenueTrees?: number
  readonly sketch: Sketch
  readonly #character: Character
  readonly #grids: { area: Polygon; blocks: Omit<CutRule, 'setback'> }[]
  readonly #seed: number
  readonly #water: Water
  #walks?: Walk[]
  readonly #roads: NamedRoad[]
  /** The land between water, parks, main roads, rails and landmarks. */
  #land: Region = []
  /** The part of it that is wide enough for streets and houses. */
  #quarters: Region = []
  #paving?: Region
  readonly #cells: (GroundCell & { bounds: Rect })[] = []

  constructor(
    readonly city: MapCityId,
    forPosters = false,
  ) {
    this.sketch = readSketch(city, forPosters)
    this.frame = this.sketch.frame
    this.#character = characters[city]
    this.avenueTrees = this.#character.avenueTrees
    this.roofFeatureBudget = forPosters ? Infinity : this.#character.roofFeatureBudget
    this.#grids = (this.#character.grids ?? []).map(({ area, blocks }) => ({
      area: area.map((corner) => toPlan(this.frame, corner)),
      blocks,
    }))
    this.#seed = hashList(0, sketchOf(city))
    this.#water = new Water(this.sketch.water, this.sketch.basins)
    this.#roads = this.sketch.roads.flatMap((road) => cutRoad(road, this.#water))
    if (this.#character.quayStreets) this.#roads.push(...drawQuays(this.#water))
    this.#cutQuarters()
  }

  waterSignedDist(x: number, z: number): number {
    return this.#water.holds({ x, z }) ? -20 : 20
  }
  densityAt(x: number, z: number): number {
    return Math.min(1, heightsAt(this.sketch, x, z).typical / 70)
  }
  districtAt(x: number, z: number): District {
    const { typical, peak, name } = heightsAt(this.sketch, x, z)
    if (INDUSTRY.test(name)) return 'industrial'
    if (peak < 55) return 'residential'
    return typical > 40 ? 'downtown' : 'midrise'
  }
  parkFieldAt = () => 0
  inCentralPark = () => false

  hasTowersAt(x: number, z: number): boolean {
    const { typical, peak } = heightsAt(this.sketch, x, z)
    const chance = peak < 55 ? 0 : Math.max(0.05, Math.min(0.85, (typical - 18) / 60))
    return hashPair01(hashList(this.#seed, 'tower'), Math.round(x), Math.round(z)) < chance
  }
  /** Fits a tower of a generated city, 34 to 210 m tall, to the heights of this quarter. Few reach its peak. */
  heightAt(x: number, z: number, metres: number): number {
    const { typical, peak } = heightsAt(this.sketch, x, z)
    const rank = Math.max(0, Math.min(1, (metres - 34) / 150))
    return Math.max(12, typical + Math.max(0, 0.85 * peak - typical) * rank ** 3)
  }
  housesAt(x: number, z: number): HouseStyle {
    const { typical, name } = heightsAt(this.sketch, x, z)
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
    return this.#water.in(area)
  }
  parksIn(area: Rect): Polygon[] {
    return this.sketch.parks
      .map(({ polygon }) => clipPolygonToRect(polygon, area))
      .filter((polygon) => polygon.length >= 3)
  }
  /** The footpaths of parks, one for each straight stretch. They overlap a little, so that bends have no gaps. */
  pathsIn(area: Rect): ParkPath[] {
    return this.walksIn(area).flatMap(({ points }) =>
      points.slice(1).map((b, i) => {
        const a = points[i]
        const more = 0.8 / (distance2D(a, b) || 1)
        return { width: PATH_WIDTH, points: [lerpPoint(a, b, -more), lerpPoint(a, b, 1 + more)] }
      }),
    )
  }
  /** Paved ground that belongs to no road: the squares around landmarks, and the edges of quarters. */
  pavingIn(area: Rect): Polygon[] {
    this.#paving ??= this.#pave()
    return toPolygons(overlap(this.#paving, rectRegion(area)))
  }
  walksIn(area: Rect): Walk[] {
    this.#walks ??= this.sketch.parks.flatMap((_, i) => this.#layWalks(i))
    return this.#walks.filter(({ points }) => meets(polygonBounds(points), area))
  }
  clipStreet = (points: readonly Point[]) => [points]
  isFree(footprint: Polygon): boolean {
    return !footprint.some((p) => this.#water.holds(p))
  }

  /** Width of the pavement between kerb and houses, metres. On local streets `PLOT_INSET` leaves room for it. */
  pavementOf(type: RoadClass): number {
    return type === 'residential' ? PLOT_INSET - ROAD_WIDTHS.residential / 2 : this.#character.pavement
  }

  /**
   * Distance from the middle of a main road to its blocks, whose houses keep another `PLOT_INSET` from there. Metres.
   */
  #setbackFrom(type: RoadClass): number {
    return ROAD_WIDTHS[type] / 2 + this.pavementOf(type) - PLOT_INSET
  }

  /** The ground of all landmarks but bridges. */
  #sites(): Region {
    return regionOf(this.sketch.landmarks.filter(({ form }) => form !== 'bridge').map((place) => siteOf(place, 2)))
  }

  /** Paves all land around the blocks, so that a street may end at a landmark, a park, the water or rails. */
  #pave(): Region {
    const blocks = grow(this.#quarters, -PLOT_INSET - 1.5) // the paving reaches under the walls
    const lawns = regionOf(this.sketch.parks.map(({ polygon }) => polygon))
    const roads = this.#roads.map(({ type, points }) => corridor(points, this.#setbackFrom(type)))
    return subtract(join(grow(this.#land, 2), this.#sites(), ...roads), join(blocks, lawns, this.#water.region))
  }

  /** Lays the walks of one park. Where parks overlap, the first one in the sketch has the walks. */
  #layWalks(number: number): Walk[] {
    const { parks, landmarks, walks } = this.sketch
    const park = parks[number].polygon
    const bounds = polygonBounds(park)
    const isNear = (place: Polygon) => meets(polygonBounds(place), bounds)
    const sites = landmarks
      .filter(({ form }) => form !== 'bridge' && form !== 'garden')
      .map((place) => siteOf(place, 6))
    const others = parks.slice(0, number).map(({ polygon }) => polygon)
    const taken = join(
      grow(overlap(this.#water.region, rectRegion(bounds)), 7),
      ...this.roadsIn(bounds).map(({ type, points }) => corridor(points, ROAD_WIDTHS[type] / 2 + 3)),
      regionOf([...sites, ...others].filter(isNear)),
    )
    const drawn = walks.filter(([start, ...rest]) =>
      pointInPolygon(rest.length > 1 ? rest[0] : lerpPoint(start, rest[0], 0.5), park),
    )
    return layWalks(park, taken, drawn)
  }

  #cutQuarters(): void {
    const { sketch, frame } = this
    const { tileSize, tilesX, tilesY } = frame
    const { quarters, quay } = this.#character
    const taken = join(
      grow(this.#water.open, quay - PLOT_INSET),
      grow(regionOf(sketch.parks.map(({ polygon }) => polygon)), 1),
      ...this.#roads.map(({ type, points }) => corridor(points, this.#setbackFrom(type))),
      ...sketch.rails.map((line) => corridor(line, 7)),
      this.#sites(),
    )
    const world = { minX: 0, minZ: 0, maxX: tilesX * tileSize, maxZ: tilesY * tileSize }
    const random = rngFor(this.#seed, 'quarters')
    const setback = this.#setbackFrom(THROUGH_ROAD)
    this.#land = subtract(rectRegion(world), taken)
    this.#quarters = grow(grow(this.#land, -STRIP / 2), STRIP / 2)
    for (const land of partsOf(this.#quarters)) {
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
    const number = this.#cells.length
    let plan: GroundCell['plan']
    const layOut = () => this.#cutBlocks(land, number)
    return {
      kV: number,
      kH: 0,
      quad,
      bounds,
      get plan() {
        plan ??= layOut()
        return plan
      },
    }
  }

  #cutBlocks(land: Region, cell: number): NonNullable<GroundCell['plan']> {
    const random = rngFor(this.#seed, 'blocks', cell)
    const middle = polygonCentroid(toPoints(land[0]))
    const grid = this.#grids.find(({ area }) => pointInPolygon(middle, area))
    const isIndustry = this.districtAt(middle.x, middle.z) === 'industrial'
    const blocks = isIndustry ? YARDS : (grid ?? this.#character).blocks
    const { pieces, cuts } = cutLand(land, { ...blocks, setback: 0 }, random)
    return {
      streets: cuts.map(({ from, to, rank }: Cut) => ({ rank, points: [from, to] })),
      plots: pieces
        .flatMap((piece) => partsOf(grow(piece, -PLOT_INSET)))
        .filter((plot) => areaOf(plot) > 100)
        .map(([outline]) => toPoints(simplify(outline, 1)))
        .filter((plot) => plot.length > 2),
    }
  }
}
