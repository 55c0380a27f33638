import { isTileInWorld, tileKey } from '@/core/tileMaths'
import type { GridPoint } from '@/state/state'
import type { WorldConfig } from '@/state/worldConfig'

/** Pixels along one edge of a tile. The map's own pixels count from the world's north-west corner. */
export const TILE_PX = 110

/** The record that the game writes in every frame. Radians, world units. */
export interface BirdPose {
  readonly position: { readonly x: number; readonly z: number }
  readonly rotation: { readonly y: number }
}

export interface MapTile {
  readonly key: string
  readonly x: number
  readonly y: number
  /** In map pixels. */
  readonly left: number
  readonly top: number
  /** The bird's own tile is 0, the corners come last. */
  readonly loadOrder: number
}

/** East and south of the bird's tile, in the order in which a phone loads their pictures. */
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

/** The tiles that a map around this cell can show: nine, fewer at the edge of the world. */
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
 * The ground that these tiles cover. Beyond them lies the end of the world, or what the round window never shows: its
 * radius is one tile.
 */
export function landUnder(tiles: readonly MapTile[]) {
  const left = Math.min(...tiles.map((tile) => tile.left))
  const top = Math.min(...tiles.map((tile) => tile.top))
  const right = Math.max(...tiles.map((tile) => tile.left)) + TILE_PX
  const bottom = Math.max(...tiles.map((tile) => tile.top)) + TILE_PX
  return { left, top, width: right - left, height: bottom - top }
}
