/*
 * Draws a generated city as a flat map on a 2D context, with metres as units. `drawTile` paints
 * one tile from the ground up, and `drawLandmarks` adds dots in coordinates of the whole plan, so
 * it has to come after the tiles or they would cover its dots. The caller sets the scale
 * beforehand. The small helpers at the end set the colours and widths they need on each call, so
 * they do not depend on what was drawn before.
 */
import type { Polyline } from '@/procgen/geometry2d'
import type { ProceduralCityPlan } from '@/procgen/ProceduralCityPlan'
import type { BuildingRecord, RoadClass } from '@/procgen/records'

/**
 * The part of a canvas context that is used here. Any object with these members will do, and a
 * further drawing call has to be listed first.
 */
type Canvas2D = Pick<
  CanvasRenderingContext2D,
  | 'save'
  | 'restore'
  | 'translate'
  | 'beginPath'
  | 'moveTo'
  | 'lineTo'
  | 'closePath'
  | 'rect'
  | 'clip'
  | 'arc'
  | 'fill'
  | 'stroke'
  | 'fillRect'
  | 'fillStyle'
  | 'strokeStyle'
  | 'lineWidth'
  | 'lineCap'
  | 'lineJoin'
>

/**
 * The kinds of a tile's surfaces are looked up here by name, so each kind needs an entry.
 */
const COLORS = {
  land: '#e9e6dd',
  water: '#a9c6d9',
  shore: '#4d7890',
  park: '#b5cf9c',
  grass: '#c9dbb3',
  paved: '#dcd7cc',
  path: '#f3eedd',
  tree: '#6f9a5a',
  statue: '#d9a300',
  campus: '#d0342c',
}

const ROAD_COLORS: Record<RoadClass, string> = {
  trunk: '#f0a35e',
  primary: '#f7d07a',
  secondary: '#fff3c4',
  residential: '#ffffff',
  service: '#f4f4f4',
}

/** Limits of a building's height, metres, with the colour of buildings below them: the taller, the darker. */
const HEIGHT_COLORS = [
  [12, '#cdb9a5'],
  [28, '#b0917c'],
  [52, '#8d6f72'],
  [100, '#5f5678'],
  [150, '#3b3f70'],
  [Infinity, '#161b4b'],
] as const

/** Draws one tile with its buildings and trees. One unit of the context is one metre of the plan. */
export function drawTile(context: Canvas2D, plan: ProceduralCityPlan, gx: number, gz: number): void {
  const { tileSize } = plan
  const half = tileSize / 2
  const tile = plan.realizeTile(gx, gz)
  context.save()
  // Puts the origin in the middle of the tile, from which its shapes are measured. With tiles of
  // 1000 metres, tile 2 has its middle at 2500 and reaches from 2000 to 3000.
  context.translate(gx * tileSize + half, gz * tileSize + half)
  context.beginPath()
  context.rect(-half, -half, tileSize, tileSize)
  // Shapes may reach beyond the tile, and wide lines do so at its border. Without the clip they
  // would paint over neighbours that are already drawn.
  context.clip()
  context.fillStyle = COLORS.land
  context.fillRect(-half, -half, tileSize, tileSize)
  context.lineCap = 'butt'
  context.lineJoin = 'round'

  for (const poly of tile.parks) fill(context, poly, COLORS.park)
  for (const { kind, poly } of tile.surfaces) fill(context, poly, COLORS[kind])
  for (const poly of [...tile.water, ...tile.ponds]) fill(context, poly, COLORS.water)
  for (const { a, b } of tile.shoreline) stroke(context, [a, b], 3, COLORS.shore)
  for (const { points, width } of tile.paths) stroke(context, points, width, COLORS.path)
  // Backwards, so that roads early in the list lie on top where they cross. `toReversed` makes a
  // copy and leaves the tile's own list in order.
  for (const { points, width, type } of tile.roads.toReversed()) stroke(context, points, width, ROAD_COLORS[type])
  context.fillStyle = COLORS.tree
  for (const { x, z, scale } of plan.getTreesJson(`14_${tile.tileX}_${tile.tileY}`)) {
    context.beginPath()
    // A tree with a scale of 5 gets a radius of 2 metres.
    context.arc(x, z, scale / 2.5, 0, 2 * Math.PI)
    context.fill()
  }
  // From low to high, so that the taller building stays visible where two overlap.
  for (const building of byHeight(plan.getTileBuildings(gx, gz))) fill(context, building.poly, heightColor(building))
  context.restore()
}

/** Marks statues and campuses with dots that are large enough for a small picture. */
export function drawLandmarks(context: Canvas2D, plan: ProceduralCityPlan, metresPerPixel: number): void {
  // The radius is given in pixels and turned into metres: 3 pixels at 10 metres each are 30
  // metres, whatever the zoom.
  const dot = (x: number, z: number, pixels: number, color: string) => {
    context.fillStyle = color
    context.beginPath()
    context.arc(x, z, pixels * metresPerPixel, 0, 2 * Math.PI)
    context.fill()
  }
  for (const { x, z } of plan.getMinorStatueSites()) dot(x, z, 3, COLORS.statue)
  for (const { x, z } of plan.dataCenterSigns) dot(x, z, 4, COLORS.campus)
  // May be missing. It is drawn last, so its larger dot lies over the others.
  const statue = plan.getStatueSite()
  if (statue) dot(statue.x, statue.z, 7, COLORS.statue)
}

const byHeight = (buildings: readonly BuildingRecord[]) => buildings.toSorted((a, b) => a.yTop - b.yTop)

/**
 * The first limit above the height decides, and a limit itself belongs to the next colour: 28 is
 * not below 28, so it gets the colour of 52.
 */
const heightColor = ({ yTop }: BuildingRecord): string => HEIGHT_COLORS.find(([limit]) => yTop < limit)?.[1] ?? '#000'

function trace(context: Canvas2D, points: Polyline): void {
  context.beginPath()
  // On an empty path the first `lineTo` only sets the starting point, so no `moveTo` is needed.
  for (const { x, z } of points) context.lineTo(x, z)
}

/**
 * Filling closes the outline by itself, so the last point need not repeat the first. `stroke`
 * leaves its line open.
 */
function fill(context: Canvas2D, poly: Polyline, color: string): void {
  trace(context, poly)
  context.fillStyle = color
  context.fill()
}

function stroke(context: Canvas2D, line: Polyline, width: number, color: string): void {
  trace(context, line)
  context.lineWidth = width
  context.strokeStyle = color
  context.stroke()
}
