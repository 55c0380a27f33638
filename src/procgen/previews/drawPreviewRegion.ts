import type { CityPlan } from '../CityPlan'
import type { CellStreet } from '../cells/cell'
import type { Polygon } from '../geometry2d'
import { ROAD_WIDTHS } from '../planFrame'
import { PROC_PREVIEW_PALETTE, strokePolyline } from '../registry'

/** Cells belong to where their middle is: those just outside reach in. Metres. */
export const CELL_REACH = 400

/** Draws a rectangle of the plan. The context's transform already turns metres into pixels. */
export function drawPreviewRegion(
  context: CanvasRenderingContext2D,
  plan: CityPlan,
  minX: number,
  minZ: number,
  maxX: number,
  maxZ: number,
  metresPerPixel: number,
): void {
  const colors = PROC_PREVIEW_PALETTE
  const fill = (color: string, polygons: readonly Polygon[]) => {
    context.fillStyle = color
    for (const poly of polygons) fillPolygonPath(context, poly)
  }
  const { parks, surfaces, ponds, streets } = plan.getPreviewFeatures(
    minX - CELL_REACH,
    minZ - CELL_REACH,
    maxX + CELL_REACH,
    maxZ + CELL_REACH,
  )
  context.fillStyle = colors.bg
  context.fillRect(minX, minZ, maxX - minX, maxZ - minZ)
  fill(colors.park, parks)
  for (const { kind, poly } of surfaces) fill(kind === 'grass' ? colors.garden : colors.paved, [poly])
  fill(colors.water, plan.getWaterPolys(minX, minZ, maxX, maxZ)) // parks by the coast reach into it
  fill(colors.water, ponds)

  context.lineCap = 'round'
  context.lineJoin = 'round'
  // The later a street came to be, the smaller it is: it goes below the older ones.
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

/** Width in metres, and the least in pixels. */
function streetStroke({ type, rank = 0 }: CellStreet): { color: string; width: number; pixels: number } {
  const width = ROAD_WIDTHS[type] * (rank >= 4 ? 0.55 : rank >= 2 ? 0.78 : 1)
  const isMinor = rank >= 4 || type === 'service'
  return isMinor
    ? { color: PROC_PREVIEW_PALETTE.serviceRoad, width, pixels: 0.8 }
    : { color: PROC_PREVIEW_PALETTE.road, width, pixels: 1.15 }
}

export function fillPolygonPath(context: CanvasRenderingContext2D, poly: Polygon): void {
  if (poly.length < 3) return
  context.beginPath()
  for (const { x, z } of poly) context.lineTo(x, z)
  context.closePath()
  context.fill()
}
