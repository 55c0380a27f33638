import { tileKey } from '@/core/tileMaths'
import type { WorldConfig } from '@/state/worldConfig'
import { type MapView, middleOf, TILE_DISPLAY_SIZE } from './mapFrame'

export interface MapTile {
  readonly key: string
  /** Numbers of the web's street maps. */
  readonly tileX: number
  readonly tileY: number
  /** In map pixels. */
  readonly left: number
  readonly top: number
}

type MapWorld = Pick<WorldConfig, 'zoom' | 'baseTileX' | 'baseTileY' | 'tilesX' | 'tilesY'>

/** Of the whole city, one column after the other. */
export function allTiles({ zoom, baseTileX, baseTileY, tilesX, tilesY }: MapWorld): MapTile[] {
  return Array.from({ length: tilesX * tilesY }, (_, i) => {
    const [column, row] = [Math.floor(i / tilesY), i % tilesY]
    const [tileX, tileY] = [baseTileX + column, baseTileY + row]
    const [left, top] = [column * TILE_DISPLAY_SIZE, row * TILE_DISPLAY_SIZE]
    return { key: tileKey(zoom, tileX, tileY), tileX, tileY, left, top }
  })
}

/** In view or within a tile of it: the nearest to the middle, when there are more than `most`. Their order stays. */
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
