import type { Point, Polygon, Polyline } from './geometry2d'

/*
 * What a plan hands out. Records are shared and kept in caches: nobody changes them.
 */

export type District = 'downtown' | 'midrise' | 'residential' | 'industrial'
export type RoadClass = 'trunk' | 'primary' | 'secondary' | 'residential' | 'service'

/** Everything on the ground of one tile, in metres from the tile's centre. */
export interface RealizedTile {
  gx: number
  gz: number
  /** Web-Mercator tile, at the ground's zoom. */
  tileX: number
  tileY: number
  /** Main roads first, then the local streets cell by cell. The place in this list names a road in the streets file. */
  roads: TileRoad[]
  parks: Polygon[]
  paths: ParkPath[]
  surfaces: TileSurface[]
  /** Always whole: no pond crosses a tile's border. */
  ponds: Polygon[]
  /** Discs without trees. */
  featureSpots: FeatureSpot[]
  water: Polygon[]
  shoreline: ShoreSegment[]
}

export interface TileRoad {
  type: RoadClass
  /** Of a local street with room for trees; null on main roads. */
  district: District | null
  /** Metres. */
  width: number
  points: Polyline
  /** Goes over water. A generated city has none. */
  bridge?: true
}

export interface ParkPath {
  width: number
  points: Polyline
}

export interface TileSurface {
  kind: 'paved' | 'grass'
  /** May trees stand on it? */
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
  /** In the plan's metres as a cell gives it, in metres from the tile's centre as a tile gives it. */
  poly: Polygon
  /** Metres above the ground. */
  yBottom: number
  /** Top of the walls: the eaves under a gabled roof. */
  yTop: number
  materialIndex: Facade
  roofIndex: Roof
  /** Direction of the building's own axis, radians from +x towards +z. */
  angle: number
  /** In [0.02, 0.98), so that `materialIndex + seedFract` holds both. */
  seedFract: number
  /** At most 19, so that `roofIndex + levelCount / 20` holds both. */
  levelCount: number
  floorHeight: number
  /** Only on four corners. */
  roofShape?: 'gable'
  /** From the eaves up to the ridge. */
  roofHeight?: number
  /** Metres above `yTop`. */
  parapet?: number
  /** A chimney, tank or the like: tiles count these apart. */
  roofFeature?: true
  structureRole?: 'mechanical-crown'
}

/** As the building shader reads them. With `any` it picks by `seedFract`. */
export const Facade = { any: 0, brick: 1, glass: 2, concrete: 3, wood: 4, stone: 5, plaster: 6, metal: 7 } as const
export type Facade = (typeof Facade)[keyof typeof Facade]

export const Roof = { any: 0, tiles: 1, metal: 2, concrete: 3, thatch: 4, grass: 5, glass: 6, tar: 7 } as const
export type Roof = (typeof Roof)[keyof typeof Roof]

/** Where a data-centre campus wears its roof sign: the middle of a hall roof's long edge, in the plan's metres. */
export interface DataCenterSignSite {
  x: number
  z: number
  /** Unit vector from the edge onto the roof. */
  inX: number
  inZ: number
  angle: number
  /** Height of the roof. */
  yTop: number
  /** Room along the edge, and across it. */
  maxW: number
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
}
