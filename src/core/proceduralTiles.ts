import { tileSizeMetersAt } from './tileMaths'

// Generated cities lie on real map tiles in the North Pacific, so that all code that reads tiles works for them too.

export const PROCEDURAL_ZOOM = 14
/** The north-west tile of every generated city. */
export const PROCEDURAL_ORIGIN_TILE = { x: 2000, y: 5680 }
/** Edge length of the tiles in metres. Unlike on the real map, it is the same in every row. */
export const PROCEDURAL_TILE_SIZE = tileSizeMetersAt(PROCEDURAL_ZOOM, PROCEDURAL_ORIGIN_TILE.y)

/**
 * Folder that stands in the address of every file of a generated city. No server has these files: only the page's
 * `fetch` answers for them.
 */
export const VIRTUAL_FOLDER = '__proc__/'
