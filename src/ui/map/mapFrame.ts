import { clamp } from '@/core/maths'
import type { WorldConfig } from '@/state/worldConfig'

/**
 * Along one edge of a tile, in map pixels: the pixels of a map that is not enlarged. They count from the world's
 * north-west corner.
 */
export const TILE_DISPLAY_SIZE = 64

export const MIN_ZOOM = 0.5
export const MAX_ZOOM = 8
/** How much of the view the city fills when the map opens. */
const FITTED_SHARE = 0.7
/** Pixels of the city that no push moves out of view. */
const ALWAYS_IN_SIGHT = 64

export interface Point {
  x: number
  y: number
}

/** Edges, in map pixels. */
export interface Box {
  minX: number
  maxX: number
  minY: number
  maxY: number
}

/** How the map lies behind its window, in pixels of the screen. Written in every frame of a movement. */
export interface MapView {
  zoomLevel: number
  /** The world's north-west corner, from that of the window. */
  panX: number
  panY: number
  viewW: number
  viewH: number
}

type MapWorld = Pick<WorldConfig, 'tileSize' | 'tilesX' | 'tilesY'>

export const worldToMapPixel = ({ tileSize }: Pick<MapWorld, 'tileSize'>, x: number, z: number): Point => ({
  x: (x * TILE_DISPLAY_SIZE) / tileSize,
  y: (z * TILE_DISPLAY_SIZE) / tileSize,
})

/** What lies behind a point of the window. */
export const mapPixelAt = ({ zoomLevel, panX, panY }: MapView, { x, y }: Point): Point => ({
  x: (x - panX) / zoomLevel,
  y: (y - panY) / zoomLevel,
})

export const middleOf = ({ viewW, viewH }: MapView): Point => ({ x: viewW / 2, y: viewH / 2 })

/** What is in view and, in map pixels, a margin around it. */
export function getVisibleMapBounds(view: MapView, margin = 0): Box {
  const from = mapPixelAt(view, { x: 0, y: 0 })
  const to = mapPixelAt(view, { x: view.viewW, y: view.viewH })
  return { minX: from.x - margin, minY: from.y - margin, maxX: to.x + margin, maxY: to.y + margin }
}

/** What lies behind this point of the window stays there. */
export function zoomAbout(view: MapView, zoom: number, point: Point): void {
  const fixed = mapPixelAt(view, point)
  view.zoomLevel = clamp(zoom, MIN_ZOOM, MAX_ZOOM)
  putBehind(view, fixed, point)
}

/** Moves a point of the map behind a point of the window. */
export function putBehind(view: MapView, { x, y }: Point, point: Point): void {
  view.panX = point.x - x * view.zoomLevel
  view.panY = point.y - y * view.zoomLevel
}

/** The whole city, in the middle. */
export function fitMapToView(view: MapView, { tilesX, tilesY }: MapWorld): void {
  const width = tilesX * TILE_DISPLAY_SIZE
  const height = tilesY * TILE_DISPLAY_SIZE
  view.zoomLevel = clamp(FITTED_SHARE * Math.min(view.viewW / width, view.viewH / height), MIN_ZOOM, MAX_ZOOM)
  putBehind(view, { x: width / 2, y: height / 2 }, middleOf(view))
}

/** Nobody loses the city beyond the edge of the window. */
export function keepInSight(view: MapView, { tilesX, tilesY }: MapWorld): void {
  const along = (pan: number, tiles: number, size: number) =>
    clamp(pan, ALWAYS_IN_SIGHT - tiles * TILE_DISPLAY_SIZE * view.zoomLevel, size - ALWAYS_IN_SIGHT)
  view.panX = along(view.panX, tilesX, view.viewW)
  view.panY = along(view.panY, tilesY, view.viewH)
}
