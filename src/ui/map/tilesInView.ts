import { tileKey } from '@/core/tileMaths'
import type { WorldConfig } from '@/state/worldConfig'
import { type MapView, middleOf, TILE_DISPLAY_SIZE } from './mapFrame'

export interface MapTile {
  readonly key: string
  /** Column and row of the tile, as street maps on the web count them. */
  readonly tileX: number
  readonly tileY: number
  /** Position of the north-west corner, in map pixels. */
  readonly left: number
  readonly top: number
}

type MapWorld = Pick<WorldConfig, 'zoom' | 'baseTileX' | 'baseTileY' | 'tilesX' | 'tilesY'>

/** All tiles of the city, one column after the other. */
export function allTiles({ zoom, baseTileX, baseTileY, tilesX, tilesY }: MapWorld): MapTile[] {
  return Array.from({ length: tilesX * tilesY }, (_, i) => {
    const [column, row] = [Math.floor(i / tilesY), i % tilesY]
    const [tileX, tileY] = [baseTileX + column, baseTileY + row]
    const [left, top] = [column * TILE_DISPLAY_SIZE, row * TILE_DISPLAY_SIZE]
    return { key: tileKey(zoom, tileX, tileY), tileX, tileY, left, top }
  })
}

/**
 * Finds the tiles in view and one more on each side, in their old order. When there are more than `most`, only the
 * nearest to the middle are kept.
 */
export function tilesInView(view: MapView, tiles: readonly MapTile[], most: number): MapTile[] {
  const { zoomLevel, panX, panY, viewW, viewH } = view
  const size = TILE_DISPLAY_SIZE * zoomLevel
  const reaches = (from: number, length: number) => from >= -2 * size && from <= length + size
  const near = tiles.filter(
    ({ left, top }) => reaches(panX + left * zoomLevel, viewW) && reaches(panY + top * zoomLevel, viewH),
  )
  if (near.length <= most) return near
  const middle = middleOf(view)
  const distance = ({ left, top }: MapTile) =>
    Math.hypot(panX + left * zoomLevel + size / 2 - middle.x, panY + top * zoomLevel + size / 2 - middle.y)
  const nearest = new Set(near.toSorted((a, b) => distance(a) - distance(b)).slice(0, most))
  return near.filter((tile) => nearest.has(tile))
}
