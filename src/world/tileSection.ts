import type { Mesh, Object3D } from 'three'
import type { TileHeights } from './heights/HeightmapManager'
import type { Grove } from './Trees'
import type { StillGroup } from './tiles/StillGroup'

/** What the store says about the city: `store.cityGridConfig`. */
export interface CityGridOptions {
  zoom: number
  /** The map tile in the city's north-west corner. */
  baseTileX: number
  baseTileY: number
  /** Tiles along x and z. */
  tilesX: number
  tilesY: number
  /** World units along one edge of a tile. */
  tileSize: number
}

/** Which tile of the city, counted from its north-west corner: `gx` to the east, `gz` to the south. */
export interface TilePlace {
  readonly gx: number
  readonly gz: number
}

/**
 * A live piece of the city: the square that one map tile fills. A section that leaves and comes back gets a new record:
 * that tells its loads apart.
 */
export interface TileSection extends TilePlace {
  /** "14_8186_5447" */
  readonly tileKey: string
  /** Stands at the section's centre and holds all that the tile brings. */
  readonly container: StillGroup
  /** Lies in the scene itself, beneath the tile. Null where the city's `ground` does. */
  readonly terrain: Mesh | null
  loaded: boolean
  grove: Grove | null
  fogProfile: GroundFogProfile | null
  /** Null where the ground is flat. */
  heights: TileHeights | null
}

/**
 * Waits until the frame has time for more work on this tile: ask for it between two pieces of work. False: the tile has
 * left, stop.
 */
export type TileTurn = () => Promise<boolean>

/** How thick the fog lies between the buildings of one tile. */
export interface GroundFogProfile {
  representativeHeight: number
  /** 0 for a low tile, 1 for one of towers. */
  blend: number
  strength: number
  height: number
  level: number
}

/** Makes the scenes of a generated city's tiles, as files hold them for other cities. */
export interface TileBuilder {
  build(gx: number, gz: number, turn: TileTurn): Promise<Object3D>
}
