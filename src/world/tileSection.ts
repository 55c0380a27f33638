import type { Mesh, Object3D } from 'three'
import type { TileHeights } from './heights/HeightmapManager'
import type { Grove } from './Trees'
import type { StillGroup } from './tiles/StillGroup'

/** Position and size of the city's grid of tiles. The store has it as `store.cityGridConfig`. */
export interface CityGridOptions {
  zoom: number
  /** Column of the map tile in the city's north-west corner. */
  baseTileX: number
  /** Row of the map tile in the city's north-west corner. */
  baseTileY: number
  /** Number of tiles from west to east. */
  tilesX: number
  /** Number of tiles from north to south. */
  tilesY: number
  /** World units along one edge of a tile. */
  tileSize: number
}

/** Position of a tile in the city, counted from its north-west corner: `gx` to the east, `gz` to the south. */
export interface TilePlace {
  readonly gx: number
  readonly gz: number
}

/**
 * A section of the city, which is the square of one map tile. If it is removed and created again, it gets a new object,
 * by which late results for the old section are recognised.
 */
export interface TileSection extends TilePlace {
  /** Zoom, column and row of the map tile, such as "14_8186_5447". */
  readonly tileKey: string
  /** Holds everything in the section. Its origin is the section's centre. */
  readonly container: StillGroup
  /** The section's ground, directly in the scene. Null if the city's `ground` lies there. */
  readonly terrain: Mesh | null
  loaded: boolean
  grove: Grove | null
  fogProfile: GroundFogProfile | null
  /** Null where the ground is flat. */
  heights: TileHeights | null
}

/**
 * Waits until there is time for more work on a tile. Await it between two pieces of work, and stop if it returns false:
 * the tile was removed.
 */
export type TileTurn = () => Promise<boolean>

/** How thick the fog lies between the buildings of one tile. */
export interface GroundFogProfile {
  representativeHeight: number
  /** 0 for a tile with low buildings, 1 for one with high-rises. */
  blend: number
  strength: number
  height: number
  level: number
}

/** Builds the scenes of tiles for generated cities. Those of other cities come from files. */
export interface TileBuilder {
  build(gx: number, gz: number, turn: TileTurn): Promise<Object3D>
}
