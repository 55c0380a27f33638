import { clamp } from '@/core/maths'
import type { WorldConfig } from '@/state/worldConfig'

/**
 * Side of a tile, in map pixels. These are the pixels of a map at zoom 1, counted from the world's north-west corner.
 */
export const TILE_DISPLAY_SIZE = 64

export const MIN_ZOOM = 0.5
export const MAX_ZOOM = 8
/** Share of the window that the city fills when the map opens. */
const FITTED_SHARE = 0.7
/** Pixels of the city that stay in view, however far the map is dragged. */
const ALWAYS_IN_SIGHT = 64

export interface Point {
  x: number
  y: number
}

/** Edges of a rectangle, in map pixels. */
export interface Box {
  minX: number
  maxX: number
  minY: number
  maxY: number
}

/** Zoom and position of the map in its window, in pixels of the screen. Both change in every frame of a movement. */
export interface MapView {
  zoomLevel: number
  /** Position of the world's north-west corner, from the top left corner of the window. */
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

/** Converts a point of the window to the map pixel there. */
export const mapPixelAt = ({ zoomLevel, panX, panY }: MapView, { x, y }: Point): Point => ({
  x: (x - panX) / zoomLevel,
  y: (y - panY) / zoomLevel,
})

export const middleOf = ({ viewW, viewH }: MapView): Point => ({ x: viewW / 2, y: viewH / 2 })

/** The part of the map that is in view. `margin` extends it on all sides, in map pixels. */
export function getVisibleMapBounds(view: MapView, margin = 0): Box {
  const from = mapPixelAt(view, { x: 0, y: 0 })
  const to = mapPixelAt(view, { x: view.viewW, y: view.viewH })
  return { minX: from.x - margin, minY: from.y - margin, maxX: to.x + margin, maxY: to.y + margin }
}

/** Sets the zoom, and keeps in place what is at this point of the window. */
export function zoomAbout(view: MapView, zoom: number, point: Point): void {
  const fixed = mapPixelAt(view, point)
  view.zoomLevel = clamp(zoom, MIN_ZOOM, MAX_ZOOM)
  putBehind(view, fixed, point)
}

/** Moves the map until its pixel (x, y) is at this point of the window. */
export function putBehind(view: MapView, { x, y }: Point, point: Point): void {
  view.panX = point.x - x * view.zoomLevel
  view.panY = point.y - y * view.zoomLevel
}

/** Shows the whole city in the middle of the window. */
export function fitMapToView(view: MapView, { tilesX, tilesY }: MapWorld): void {
  const width = tilesX * TILE_DISPLAY_SIZE
  const height = tilesY * TILE_DISPLAY_SIZE
  view.zoomLevel = clamp(FITTED_SHARE * Math.min(view.viewW / width, view.viewH / height), MIN_ZOOM, MAX_ZOOM)
  putBehind(view, { x: width / 2, y: height / 2 }, middleOf(view))
}

/** Moves the map back when almost all of the city is out of view. */
export function keepInSight(view: MapView, { tilesX, tilesY }: MapWorld): void {
  const along = (pan: number, tiles: number, size: number) =>
    clamp(pan, ALWAYS_IN_SIGHT - tiles * TILE_DISPLAY_SIZE * view.zoomLevel, size - ALWAYS_IN_SIGHT)
  view.panX = along(view.panX, tilesX, view.viewW)
  view.panY = along(view.panY, tilesY, view.viewH)
}
