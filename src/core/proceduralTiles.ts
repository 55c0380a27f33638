import { tileSizeMetersAt } from './tileMaths'

// Generated cities lie in an empty stretch of the North Pacific, on real tiles: everything that reads tiles works there.

export const PROCEDURAL_ZOOM = 14
/** The north-west tile. */
export const PROCEDURAL_ORIGIN_TILE = { x: 2000, y: 5680 }
/** Metres along one edge of every tile, whatever its row. */
export const PROCEDURAL_TILE_SIZE = tileSizeMetersAt(PROCEDURAL_ZOOM, PROCEDURAL_ORIGIN_TILE.y)
