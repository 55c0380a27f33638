import type { Point, Polyline, Rect } from '../geometry2d'
import type { CityFrame } from '../ground/CityGround'

/**
 * The square of a tile in the plan's metres, and its centre (cx, cz), from which everything on the tile is measured.
 */
export interface TileFrame extends Rect {
  cx: number
  cz: number
}

export function tileFrame(gx: number, gz: number, tileSize: number): TileFrame {
  const minX = gx * tileSize
  const minZ = gz * tileSize
  return {
    minX,
    minZ,
    maxX: minX + tileSize,
    maxZ: minZ + tileSize,
    cx: minX + tileSize / 2,
    cz: minZ + tileSize / 2,
  }
}

export const toTile = (points: Polyline, { cx, cz }: TileFrame): Point[] =>
  points.map((p) => ({ x: p.x - cx, z: p.z - cz }))

/** Parses a tile key such as "14_2003_5684". Null when it names no tile of the city. */
export function parseTileKey(key: string, frame: CityFrame) {
  const parts = key.split('_')
  if (parts.length !== 3) return null
  const tx = Number.parseInt(parts[1], 10)
  const ty = Number.parseInt(parts[2], 10)
  const gx = tx - frame.baseTileX
  const gz = ty - frame.baseTileY
  const isInside = gx >= 0 && gx < frame.tilesX && gz >= 0 && gz < frame.tilesY
  return isInside ? { tx, ty, gx, gz } : null
}
