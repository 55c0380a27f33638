import { isMobile } from '@/core/device/DevicePerformance'
import { clamp } from '@/core/maths'
import { getFlightCellSize, getFlightPoints } from '@/state/flightHistory'
import type { MapLabel } from './labels/mapLabels'
import {
  AREA_STYLE,
  innerBox,
  intersects,
  type PickedLabel,
  pickVisibleLabels,
  STREET_STYLE,
} from './labels/pickLabels'
import { type Box, getVisibleMapBounds, type MapView, type Point, TILE_DISPLAY_SIZE } from './mapFrame'

/**
 * What the canvas of the map shows over the pictures of the city, besides the flown path. Pins are elements of their
 * own.
 */
export interface MapDrawing {
  readonly areas: readonly MapLabel[]
  readonly streets: readonly MapLabel[]
  /** Positions of the roofs where the player has sat, in map pixels. */
  readonly roofs: readonly Point[]
  /** Side of a tile, in metres. */
  readonly tileSize: number
}

/**
 * How far the canvas extends beyond each side of the map's window, as a share of its size. Names are then already there
 * when the player drags the map.
 */
const MARGIN = 0.3
const TRAIL_WIDTH = 2.2 // pixels of the screen
const GAP_CELLS = 2.5

/** Factor by which text is drawn too large and then scaled down, since browsers round small font sizes. */
const SET_SIZE = 10
/**
 * Fonts for the names. `MapNames` holds the Japanese names of Tokyo's streets, and is loaded with the signs in the
 * city.
 */
const FONT = 'Overpass, DunmerrowCJK, MapNames, "Nimbus Sans L", Arial, sans-serif'

type Context = CanvasRenderingContext2D

/**
 * The canvas over the city's pictures. It moves and grows with the map, and is drawn again when the map has come to
 * rest.
 */
export class MapCanvas {
  readonly #canvas: HTMLCanvasElement
  readonly #context: Context | null
  readonly #widths = new Map<string, number>()
  #picked: { zoom: number; drawing: MapDrawing; areas: PickedLabel[]; streets: PickedLabel[] } | undefined

  constructor(canvas: HTMLCanvasElement) {
    this.#canvas = canvas
    this.#context = canvas.getContext('2d')
  }

  draw(view: MapView, drawing: MapDrawing): void {
    const context = this.#context
    if (!context || !view.viewW || !view.viewH) return
    const reach = Math.round(MARGIN * Math.max(view.viewW, view.viewH)) // whole pixels, to avoid blur
    const box = getVisibleMapBounds(view, reach / view.zoomLevel)
    const scale = this.#fit(box, view.zoomLevel)
    context.setTransform(scale, 0, 0, scale, -box.minX * scale, -box.minY * scale)
    context.lineJoin = context.lineCap = 'round'
    drawFlightTrail(context, box, view.zoomLevel, drawing.tileSize)
    this.#write(context, box, this.#pick(context, view.zoomLevel, drawing))
    for (const roof of drawing.roofs) drawRoof(context, roof, view.zoomLevel)
  }

  /** Places the canvas over a part of the map and clears it. Returns the number of canvas pixels for each map pixel. */
  #fit({ minX, maxX, minY, maxY }: Box, zoom: number): number {
    const canvas = this.#canvas
    const [width, height] = [maxX - minX, maxY - minY]
    const scale = zoom * clamp(devicePixelRatio || 1, 1, isMobile() ? 2 : 3)
    Object.assign(canvas, { width: Math.round(width * scale), height: Math.round(height * scale) })
    Object.assign(canvas.style, { width: `${width}px`, height: `${height}px`, translate: `${minX}px ${minY}px` })
    return scale
  }

  /**
   * Picks the names that have room. This depends on the zoom alone, so that none appears or disappears during a drag.
   */
  #pick(context: Context, zoom: number, drawing: MapDrawing) {
    if (this.#picked?.zoom === zoom && this.#picked.drawing === drawing) return this.#picked
    const measure = (name: string, { weight, fontSize }: typeof AREA_STYLE) => {
      const key = `${weight}${name}`
      let width = this.#widths.get(key)
      if (width === undefined) {
        context.font = `${weight} ${fontSize * SET_SIZE}px ${FONT}`
        width = context.measureText(name).width / SET_SIZE
        this.#widths.set(key, width)
      }
      return width
    }
    const areas = pickVisibleLabels(drawing.areas, AREA_STYLE, zoom, measure)
    const taken = areas.map(({ box }) => innerBox(box))
    const streets = pickVisibleLabels(drawing.streets, STREET_STYLE, zoom, measure, taken)
    this.#picked = { zoom, drawing, areas, streets }
    return this.#picked
  }

  #write(context: Context, view: Box, { areas, streets }: Record<'areas' | 'streets', PickedLabel[]>): void {
    context.textAlign = 'center'
    context.textBaseline = 'middle'
    setType(context, AREA_STYLE, 1.4, 'rgba(255, 255, 255, 0.92)', 'rgba(0, 0, 0, 0.86)')
    for (const area of areas) if (intersects(area.box, view)) write(context, area, 0.78)
    setType(context, STREET_STYLE, 0.8, 'rgba(255, 255, 255, 0.95)', 'rgba(45, 45, 45, 0.7)')
    for (const street of streets) if (intersects(street.box, view)) write(context, street, 1)
    context.globalAlpha = 1
  }
}

function setType(
  context: Context,
  { weight, fontSize }: typeof AREA_STYLE,
  outline: number,
  halo: string,
  ink: string,
) {
  context.font = `${weight} ${fontSize * SET_SIZE}px ${FONT}`
  context.lineWidth = outline * SET_SIZE
  context.strokeStyle = halo
  context.fillStyle = ink
}

function write(context: Context, { label, alpha }: PickedLabel, opacity: number): void {
  context.save()
  context.translate(label.mapX, label.mapY)
  context.rotate(label.angleRad)
  context.scale(1 / SET_SIZE, 1 / SET_SIZE)
  context.globalAlpha = opacity * alpha
  context.strokeText(label.name, 0, 0)
  context.fillText(label.name, 0, 0)
  context.restore()
}

/**
 * Draws the path that the bird has flown, with gaps where it crossed known ground. The path can have 50,000 points:
 * those that lie on the same pixel, or out of sight, are left out.
 */
export function drawFlightTrail(
  context: Context,
  { minX, maxX, minY, maxY }: Box,
  zoom: number,
  tileSize: number,
): void {
  const points = getFlightPoints()
  const metres = tileSize / TILE_DISPLAY_SIZE // for each map pixel
  const gap = (GAP_CELLS * getFlightCellSize()) ** 2
  const pixel = (metres / zoom) ** 2
  const [west, east, north, south] = [minX * metres, maxX * metres, minY * metres, maxY * metres]
  context.save()
  context.scale(1 / metres, 1 / metres)
  context.strokeStyle = '#FF2D78'
  context.lineWidth = (TRAIL_WIDTH * metres) / zoom
  context.beginPath()
  let drawn = points[0]
  let isOnLine = false
  for (let i = 1; i < points.length; i++) {
    const from = points[i - 1]
    const to = points[i]
    const isSeen = to.x > west && to.x < east && to.z > north && to.z < south
    if (!isSeen || (to.x - from.x) ** 2 + (to.z - from.z) ** 2 > gap) {
      if (isOnLine) context.lineTo(from.x, from.z)
      isOnLine = false
      continue
    }
    if (!isOnLine) {
      context.moveTo(from.x, from.z)
      drawn = from
      isOnLine = true
    }
    if ((to.x - drawn.x) ** 2 + (to.z - drawn.z) ** 2 < pixel && i < points.length - 1) continue
    context.lineTo(to.x, to.z)
    drawn = to
  }
  context.stroke()
  context.restore()
}

/** Draws a roof as a ring that grows a little with the zoom. */
function drawRoof(context: Context, { x, y }: Point, zoom: number): void {
  const size = zoom ** -0.67
  const disc = (radius: number, color: string) => {
    context.fillStyle = color
    context.beginPath()
    context.arc(x, y, radius * size, 0, 2 * Math.PI)
    context.fill()
  }
  disc(5, 'rgba(255, 255, 255, 0.9)')
  disc(4, '#262a4d')
  disc(2.6, 'white')
  disc(1.5, '#262a4d')
}
