import type { Point, Polygon, Polyline } from './geometry2d'

/* Records that a plan returns. They are shared and cached: don't change them. */

export type District = 'downtown' | 'midrise' | 'residential' | 'industrial'
export type RoadClass = 'trunk' | 'primary' | 'secondary' | 'residential' | 'service'

/** Everything on the ground of one tile, in metres from the tile's centre. */
export interface RealizedTile {
  gx: number
  gz: number
  /** Column of the Web-Mercator tile, at the ground's zoom. */
  tileX: number
  /** Row of the Web-Mercator tile, at the ground's zoom. */
  tileY: number
  /** Main roads first, then the local streets cell by cell. The index in this list names a road in the streets file. */
  roads: TileRoad[]
  parks: Polygon[]
  paths: ParkPath[]
  surfaces: TileSurface[]
  /** Ponds, always whole: none crosses the border of a tile. */
  ponds: Polygon[]
  /** Discs without trees. */
  featureSpots: FeatureSpot[]
  water: Polygon[]
  shoreline: ShoreSegment[]
}

export interface TileRoad {
  type: RoadClass
  /** District of a local street that may have trees. Null on other roads. */
  district: District | null
  /** Width of the road, metres. */
  width: number
  points: Polyline
  /** Whether the road is a bridge over water. Generated cities have none. */
  bridge?: true
}

export interface ParkPath {
  width: number
  points: Polyline
}

export interface TileSurface {
  kind: 'paved' | 'grass'
  /** Whether trees may stand on it. */
  trees: boolean
  poly: Polygon
}

export interface FeatureSpot {
  x: number
  z: number
  r: number
}

export interface ShoreSegment {
  a: Point
  b: Point
}

/**
 * One upright prism, on the ground or on top of another. Records with the same `seedFract` are one building: a tower's
 * tiers with its crown, a house with its chimney. They are kept or dropped together.
 */
export interface BuildingRecord {
  /**
   * Outline, metres. A cell's records are measured from the city's north-west corner, a tile's from the tile's centre.
   */
  poly: Polygon
  /** Height of the bottom above the ground, metres. */
  yBottom: number
  /** Height of the top of the walls, which is the eaves under a gabled roof, metres. */
  yTop: number
  materialIndex: Facade
  roofIndex: Roof
  /** Direction of the building's own axis, radians from +x towards +z. */
  angle: number
  /** Number that names the building, in [0.02, 0.98), so that `materialIndex + seedFract` holds both. */
  seedFract: number
  /** Number of storeys, at most 19, so that `roofIndex + levelCount / 20` holds both. */
  levelCount: number
  floorHeight: number
  /** Shape of the roof, which is flat when missing. A gable needs an outline of four corners. */
  roofShape?: 'gable'
  /** Height of a gable from the eaves to the ridge, metres. */
  roofHeight?: number
  /** Height of the wall around a flat roof, metres above `yTop`. */
  parapet?: number
  /** Whether this is a chimney, a tank or the like. Tiles count these apart from buildings. */
  roofFeature?: true
  structureRole?: 'mechanical-crown'
}

/** Materials of walls, by the numbers that the building shader reads. For `any` it picks one by `seedFract`. */
export const Facade = { any: 0, brick: 1, glass: 2, concrete: 3, wood: 4, stone: 5, plaster: 6, metal: 7 } as const
export type Facade = (typeof Facade)[keyof typeof Facade]

/** Materials of roofs, by the numbers that the building shader reads. For `any` it picks one by `seedFract`. */
export const Roof = { any: 0, tiles: 1, metal: 2, concrete: 3, thatch: 4, grass: 5, glass: 6, tar: 7 } as const
export type Roof = (typeof Roof)[keyof typeof Roof]

/** Place of the roof sign of a data-centre campus: the middle of a hall roof's long edge, in the plan's metres. */
export interface DataCenterSignSite {
  x: number
  z: number
  /** Unit vector from the roof's edge towards its middle. */
  inX: number
  inZ: number
  angle: number
  /** Height of the roof, metres. */
  yTop: number
  /** Room for the sign along the edge, metres. */
  maxW: number
  /** Room for the sign across the edge, metres. */
  maxH: number
}

/** One road in a tile's streets file. */
export interface StreetEntry {
  name: string
  /** Longitude and latitude, degrees. */
  center: [number, number]
  coordinates: [number, number][]
  osm_id: number
  osm_type: 'way'
  type: RoadClass
  category: 'street'
  priority: 'high' | 'medium' | 'low'
  tile_metadata: {
    tile_x: number
    tile_y: number
    world_bounds: { min_x: number; max_x: number; min_z: number; max_z: number }
  }
}

/** One tree in a tile's trees file: metres from the tile's centre. */
export interface TreeEntry {
  x: number
  y: number
  z: number
  scale: number
  /** Radius in metres of a clump of trees that stands here instead of a single one. */
  clump?: number
}
