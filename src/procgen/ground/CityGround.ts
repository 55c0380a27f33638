import type { WorldFrame } from '@/core/tileMaths'
import type { Point, Polygon, Polyline, Rect } from '../geometry2d'
import type { District, Facade, ParkPath, RoadClass, Roof, ShoreSegment } from '../records'

/**
 * What lies under a city before its blocks are laid out. A plan builds streets and houses on any ground: `SeedGround`
 * draws one from a number, others can follow a map. Metres from the city's north-west corner, x to the east, z south.
 */
export interface CityGround {
  readonly frame: CityFrame

  /** Metres to the shore: positive on land, negative over water. */
  waterSignedDist(x: number, z: number): number
  /** 0 to 1. */
  densityAt(x: number, z: number): number
  districtAt(x: number, z: number): District
  /** 0 to 1; from about 0.74 a whole cell becomes a park. */
  parkFieldAt(x: number, z: number): number
  /** A cell centred in such a park is one, whatever the field says. */
  inCentralPark(x: number, z: number): boolean
  /** May a block that wants towers have them? Otherwise it gets rows of tall houses. */
  hasTowersAt(x: number, z: number): boolean
  /** How tall a house gets that was drawn `metres` tall. */
  heightAt(x: number, z: number, metres: number): number

  /** How the blocks of a place are built where they have no towers. Without it houses stand in open rows. */
  housesAt?(x: number, z: number): HouseStyle

  /** Metres between the trees of a main road, which stand on alternating sides. Without it there are none. */
  readonly avenueTrees?: number
  /** How many records of buildings a tile may hold, if not as many as a generated city's. */
  readonly buildingBudget?: number
  /** The same for chimneys and what else stands on roofs. */
  readonly roofFeatureBudget?: number

  /** What gets streets and houses. The order decides which house is taken first where a tile is full. */
  cellsIn(area: Rect): GroundCell[]
  /**
   * A local street runs from `from` along (ux, uz) and crosses edge `edge` of its cell's quad after `t` metres. How far
   * it has to go to end in the middle of the main road there.
   */
  reachRoad(cell: GroundCell, edge: number, from: Point, ux: number, uz: number, t: number): number

  /** Main roads, cut where they can't go. They may reach beyond the area. */
  roadsIn(area: Rect): MainRoad[]
  /** Cut to the area. The water begins `inset` metres out from the shoreline. */
  waterIn(area: Rect, inset: number): { polys: Polygon[]; shoreline: ShoreSegment[] }
  /** Parks with an outline of their own, which cells know nothing of. */
  parksIn(area: Rect): Polygon[]
  /** Their footpaths, each straight. They may reach beyond the area. */
  pathsIn?(area: Rect): readonly ParkPath[]

  /** The pieces of a local street or footpath that can be built. */
  clipStreet(points: Polyline): Polyline[]
  isFree(footprint: Polygon, use: GroundUse): boolean
}

/** Where the city lies on the map, and how many tiles it has across and down. */
export interface CityFrame extends WorldFrame {
  tilesX: number
  tilesY: number
}

/** How a quarter of closed blocks is built. Metres. */
export interface HouseStyle {
  /** Along the street, from and to. */
  front: readonly [number, number]
  depth: number
  /** Behind the houses there is grass with trees. */
  gardens?: true
  height: number
  /** Part of the height by which neighbours may differ. */
  vary: number
  /** Part of the houses that have a pitched roof. */
  gabled: number
  facades: readonly Facade[]
  roofs: readonly Roof[]
  /** Part of the houses with a stack of chimneys on the wall to a neighbour, and nothing else on the roof. */
  stacks?: number
}

/** The land between main roads. */
export interface GroundCell {
  /** Two integers that name the cell: all its random numbers come from them. */
  readonly kV: number
  readonly kH: number
  /** Turns from +x towards +z. Four corners, unless there is a `plan`. */
  readonly quad: Polygon
  /** Streets, and the plots that houses may cover between them. Without it both are drawn at random. */
  readonly plan?: { streets: { rank: number; points: Polyline }[]; plots: Polygon[] }
}

export interface MainRoad {
  type: RoadClass
  points: Polyline
  bridge?: true
}

export type GroundUse = 'building' | 'paving' | 'grass'
