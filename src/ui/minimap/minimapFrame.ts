import { isTileInWorld, tileKey } from '@/core/tileMaths'
import type { GridPoint } from '@/state/state'
import type { WorldConfig } from '@/state/worldConfig'

/** Side of a tile on the minimap, in pixels. Map pixels count from the world's north-west corner. */
export const TILE_PX = 110

/** Where the bird is, in world units, and its rotation in radians. The game changes it in every frame. */
export interface BirdPose {
  readonly position: { readonly x: number; readonly z: number }
  readonly rotation: { readonly y: number }
}

export interface MapTile {
  readonly key: string
  readonly x: number
  readonly y: number
  /** Position of the north-west corner, in map pixels. */
  readonly left: number
  readonly top: number
  /** Order in which phones load the pictures. The tile under the bird is 0, the corners come last. */
  readonly loadOrder: number
}

/**
 * Steps to the east and south from the bird's tile to those around it, in the order in which phones load their
 * pictures.
 */
const AROUND = [
  [0, 0],
  [0, -1],
  [1, 0],
  [0, 1],
  [-1, 0],
  [1, -1],
  [1, 1],
  [-1, 1],
  [-1, -1],
]

/** Finds the tiles that the minimap can show around a cell: nine, or fewer at the edge of the world. */
export function tilesAround(world: WorldConfig, { x, z }: GridPoint): MapTile[] {
  return AROUND.map(([east, south], loadOrder) => {
    const tileX = world.baseTileX + x + east
    const tileY = world.baseTileY + z + south
    return {
      key: tileKey(world.zoom, tileX, tileY),
      x: tileX,
      y: tileY,
      left: (x + east) * TILE_PX,
      top: (z + south) * TILE_PX,
      loadOrder,
    }
  }).filter(({ x, y }) => isTileInWorld(world, x, y))
}

/**
 * The rectangle that these tiles cover, in map pixels. Beyond it the minimap shows only the end of the world, since its
 * radius is one tile.
 */
export function landUnder(tiles: readonly MapTile[]) {
  const left = Math.min(...tiles.map((tile) => tile.left))
  const top = Math.min(...tiles.map((tile) => tile.top))
  const right = Math.max(...tiles.map((tile) => tile.left)) + TILE_PX
  const bottom = Math.max(...tiles.map((tile) => tile.top)) + TILE_PX
  return { left, top, width: right - left, height: bottom - top }
}
