import type { CityPlan } from '../CityPlan'
import type { CellStreet } from '../cells/cell'
import type { Polygon, Polyline } from '../geometry2d'
import { ROAD_WIDTHS } from '../planFrame'

export const PROC_PREVIEW_PALETTE = {
  bg: '#ebebeb',
  park: '#91a587',
  garden: '#9baa91',
  paved: '#ebebe6',
  water: '#d7dce4',
  road: '#f8f8f8',
  serviceRoad: '#f2f2f2',
  arterial: '#ffffff',
  arterialCasing: '#d3d6da',
} as const

/** Margin around a picture in which streets are drawn too, metres. Their edges may reach into it. */
const STREET_EDGE = 10

/** Drawing context of a page, a worker or a tool. Its transform turns the plan's metres into pixels. */
export type MapContext = CanvasDrawPath & CanvasFillStrokeStyles & CanvasPath & CanvasPathDrawingStyles & CanvasRect

/** Draws the map of a rectangle of the plan. */
export function drawPreviewRegion(
  context: MapContext,
  plan: CityPlan,
  minX: number,
  minZ: number,
  maxX: number,
  maxZ: number,
  metresPerPixel: number,
): void {
  const colors = PROC_PREVIEW_PALETTE
  const { parks, surfaces, ponds, streets } = plan.getReachingFeatures(
    minX - STREET_EDGE,
    minZ - STREET_EDGE,
    maxX + STREET_EDGE,
    maxZ + STREET_EDGE,
  )
  context.fillStyle = colors.bg
  context.fillRect(minX, minZ, maxX - minX, maxZ - minZ)
  fillPolygons(context, colors.park, parks)
  for (const { kind, poly } of surfaces) fillPolygons(context, kind === 'grass' ? colors.garden : colors.paved, [poly])
  fillPolygons(context, colors.water, plan.getWaterPolys(minX, minZ, maxX, maxZ)) // over the parks
  fillPolygons(context, colors.water, ponds)

  context.lineCap = 'round'
  context.lineJoin = 'round'
  // The higher the rank of a street, the smaller it is: small streets are drawn first, below the others.
  for (const street of streets.toSorted((a, b) => (b.rank ?? 0) - (a.rank ?? 0))) {
    const { color, width, pixels } = streetStroke(street)
    context.strokeStyle = color
    context.lineWidth = Math.max(width, pixels * metresPerPixel)
    strokePolyline(context, street.points)
  }
  context.strokeStyle = colors.arterial
  for (const { width, points } of plan.getRoadPolylines(minX - 200, minZ - 200, maxX + 200, maxZ + 200)) {
    context.lineWidth = Math.max(width, 1.75)
    strokePolyline(context, points)
  }
}

/** Colour and width of a street on the map: `width` in metres, and at least `pixels` pixels. */
function streetStroke({ type, rank = 0 }: CellStreet): { color: string; width: number; pixels: number } {
  const width = ROAD_WIDTHS[type] * (rank >= 4 ? 0.55 : rank >= 2 ? 0.78 : 1)
  const isMinor = rank >= 4 || type === 'service'
  return isMinor
    ? { color: PROC_PREVIEW_PALETTE.serviceRoad, width, pixels: 0.8 }
    : { color: PROC_PREVIEW_PALETTE.road, width, pixels: 1.15 }
}

/** Draws what is quickly known of the whole city: parks, water and main roads. */
export function drawOverview(context: MapContext, plan: CityPlan, metresPerPixel: number): void {
  const { worldW, worldH } = plan
  const colors = PROC_PREVIEW_PALETTE
  context.fillStyle = colors.bg
  context.fillRect(0, 0, worldW, worldH)
  fillPolygons(context, colors.park, plan.ground.parksIn({ minX: 0, minZ: 0, maxX: worldW, maxZ: worldH }))
  fillPolygons(context, colors.water, plan.getWaterPolys(0, 0, worldW, worldH))

  const roads = plan.getRoadPolylines(0, 0, worldW, worldH)
  const strokeRoads = (color: string, widthOf: (width: number) => number) => {
    context.strokeStyle = color
    for (const { width, points } of roads) {
      context.lineWidth = widthOf(width)
      strokePolyline(context, points)
    }
  }
  context.lineCap = 'round'
  strokeRoads(colors.arterialCasing, (width) => width + 1.1 * metresPerPixel)
  strokeRoads(colors.arterial, (width) => Math.max(width, 1.3 * metresPerPixel))
}

export function fillPolygons(context: MapContext, color: string, polygons: readonly Polygon[]): void {
  context.fillStyle = color
  for (const poly of polygons) {
    context.beginPath()
    for (const { x, z } of poly) context.lineTo(x, z)
    context.fill()
  }
}

export function strokePolyline(context: MapContext, points: Polyline): void {
  context.beginPath()
  for (const { x, z } of points) context.lineTo(x, z)
  context.stroke()
}
