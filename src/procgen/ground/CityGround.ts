import type { WorldFrame } from '@/core/tileMaths'
import type { Point, Polygon, Polyline, Rect } from '../geometry2d'
import type { District, Facade, ParkPath, RoadClass, Roof, ShoreSegment } from '../records'

/** A cell becomes a park when `parkFieldAt` its middle is about this high. */
export const PARK_FIELD = 0.74

/**
 * What lies under a city before its blocks are laid out. A plan builds streets and houses on any ground: `SeedGround`
 * draws one from a number, others can follow a map. Metres from the city's north-west corner, x to the east, z south.
 */
export interface CityGround {
  readonly frame: CityFrame

  /** Metres to the shore: positive on land, negative over water. */
  waterSignedDist(x: number, z: number): number
  /** How densely a place is built, 0 to 1. */
  densityAt(x: number, z: number): number
  districtAt(x: number, z: number): District
  /** How much a place looks like a park, 0 to 1. */
  parkFieldAt(x: number, z: number): number
  /** Whether a place lies in the central park. A cell whose middle does becomes a park, whatever `parkFieldAt` says. */
  inCentralPark(x: number, z: number): boolean
  /** Whether blocks that want towers may have them here. Otherwise they get rows of tall houses. */
  hasTowersAt(x: number, z: number): boolean
  /** Height of a building here whose drawn height is `metres`. */
  heightAt(x: number, z: number, metres: number): number

  /** Style of the houses in blocks without towers. Without this method houses stand in open rows. */
  housesAt?(x: number, z: number): HouseStyle

  /**
   * Spacing of the trees along main roads, which stand on alternating sides, metres. Without it main roads have no
   * trees.
   */
  readonly avenueTrees?: number
  /** Most building records on one tile. `BUILDING_BUDGET` when missing. */
  readonly buildingBudget?: number
  /** Most records of chimneys and other roof features on one tile. `ROOF_FEATURE_BUDGET` when missing. */
  readonly roofFeatureBudget?: number

  /** Cells that may reach into an area. Their order decides which building is kept first where a tile is full. */
  cellsIn(area: Rect): GroundCell[]
  /**
   * Length that a local street needs to end in the middle of a main road, metres. It runs from `from` along (ux, uz)
   * and crosses the edge `edge` of its cell's quad after `t` metres.
   */
  reachRoad(cell: GroundCell, edge: number, from: Point, ux: number, uz: number, t: number): number

  /** Main roads of an area, without the parts that can't be built. They may reach beyond the area. */
  roadsIn(area: Rect): MainRoad[]
  /** Water and shoreline of an area. The polygons are clipped to it and begin `inset` metres off the shoreline. */
  waterIn(area: Rect, inset: number): { polys: Polygon[]; shoreline: ShoreSegment[] }
  /** Parks of an area that have an outline of their own, independent of cells. */
  parksIn(area: Rect): Polygon[]
  /** Straight footpaths in the parks of `parksIn`. They may reach beyond the area. */
  pathsIn?(area: Rect): readonly ParkPath[]

  /** The pieces of a local street or footpath that can be built. */
  clipStreet(points: Polyline): Polyline[]
  /** Whether the ground allows this use of a footprint: no water or road is in the way. */
  isFree(footprint: Polygon, use: GroundUse): boolean
}

/** Where the city lies on the map, and how many tiles it has across and down. */
export interface CityFrame extends WorldFrame {
  tilesX: number
  tilesY: number
}

/** Style of houses that stand wall to wall around their block. Sizes are metres. */
export interface HouseStyle {
  /** Range of a house's width along the street. */
  front: readonly [number, number]
  depth: number
  /** Whether there is grass with trees behind the houses. */
  gardens?: true
  height: number
  /** Share of the height by which neighbouring houses may differ. */
  vary: number
  /** Part of the houses that have a pitched roof. */
  gabled: number
  facades: readonly Facade[]
  roofs: readonly Roof[]
  /**
   * Part of the houses that share a chimney stack with a neighbour. Houses of such a style have nothing else on the
   * roof.
   */
  stacks?: number
}

/** The land between main roads. */
export interface GroundCell {
  /** Two integers that name the cell: all its random numbers come from them. */
  readonly kV: number
  readonly kH: number
  /** Outline, with corners that turn from +x towards +z. Four corners, unless there is a `plan`. */
  readonly quad: Polygon
  /** Streets of the cell, and the plots between them that houses may cover. Without a plan both are drawn at random. */
  readonly plan?: { streets: { rank: number; points: Polyline }[]; plots: Polygon[] }
}

export interface MainRoad {
  type: RoadClass
  points: Polyline
  bridge?: true
}

export type GroundUse = 'building' | 'paving' | 'grass'
