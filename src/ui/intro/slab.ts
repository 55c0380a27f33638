import type { MapGrid, MapTile } from './cellRoulette'

/**
 * How the city is drawn as a slab on a table, seen from its corner. Positions on it are in plan units: the slab is 1
 * wide (u, across the columns) and as deep as its rows (v), with its middle at (0, 0). Its cells are squares.
 */
export interface SlabView {
  /** Pixels for each plan unit. */
  scale: number
  /** Position of the slab's middle on the canvas, in pixels. */
  x: number
  y: number
}

const ACROSS = 0.866
const DOWN = 0.5
const THICKNESS = 0.03
/**
 * Corners of the slab's outline, which encloses its top and its visible sides. They go clockwise, from the one at the
 * top.
 */
const CORNERS = [
  { u: -1, v: -1, below: 0 },
  { u: 1, v: -1, below: 0 },
  { u: 1, v: -1, below: THICKNESS },
  { u: 1, v: 1, below: THICKNESS },
  { u: -1, v: 1, below: THICKNESS },
  { u: -1, v: 1, below: 0 },
] as const
/** Shape of the pin: a teardrop, 24 wide. The middle of its round end is at (12, 24). */
const PIN_PATH = 'M12 0 C6 10 0 18 0 24 A12 12 0 0 0 24 24 C24 18 18 10 12 0Z'
let pin: Path2D | undefined // created late, because Node has no `Path2D`

export const projectX = ({ scale, x }: SlabView, u: number, v: number): number => x + (u - v) * ACROSS * scale
export const projectY = ({ scale, y }: SlabView, u: number, v: number): number => y + (u + v) * DOWN * scale
export const cellMiddleU = ({ cols }: MapGrid, { col }: MapTile): number => (col + 0.5) / cols - 0.5
export const cellMiddleV = ({ cols, rows }: MapGrid, { row }: MapTile): number => (row + 0.5 - rows / 2) / cols

/** Draws the table and the slab with its map. `sharpness` is the number of canvas pixels for each CSS pixel. */
export function drawSlab(
  context: CanvasRenderingContext2D,
  view: SlabView,
  grid: MapGrid,
  map: CanvasImageSource | null,
  mapOpacity: number,
  sharpness: number,
): void {
  const depth = grid.rows / grid.cols
  drawTable(context, view, depth)

  traceOutline(context, view, depth, sharpness, 3 * sharpness)
  context.fillStyle = '#1a1a1a' // shadow of the slab
  context.fill()

  traceOutline(context, view, depth, sharpness)
  context.save()
  context.clip()
  const edge = projectX(view, 0.5, depth / 2)
  context.fillStyle = '#b0b0b0'
  context.fillRect(0, 0, edge, context.canvas.height)
  context.fillStyle = '#cccccc'
  context.fillRect(edge, 0, context.canvas.width, context.canvas.height)
  layFlat(context, view)
  context.fillStyle = 'white'
  context.fillRect(-0.5, -depth / 2, 1, depth)
  if (map && mapOpacity > 0) {
    context.globalAlpha = mapOpacity
    context.drawImage(map, -0.5, -depth / 2, 1, depth)
  }
  context.restore()

  traceCells(context, view, grid)
  context.strokeStyle = 'rgb(80 80 80 / 50%)'
  context.lineWidth = 1
  context.stroke()

  traceOutline(context, view, depth, sharpness)
  context.strokeStyle = '#1a1a1a'
  context.lineWidth = 1.5 * sharpness
  context.stroke()
}

export function drawPin(context: CanvasRenderingContext2D, view: SlabView, grid: MapGrid, cell: MapTile): void {
  const u = cellMiddleU(grid, cell)
  const v = cellMiddleV(grid, cell)
  const half = 0.5 / grid.cols
  layFlat(context, view)
  context.beginPath()
  context.rect(u - half, v - half, 2 * half, 2 * half)
  context.resetTransform()
  context.strokeStyle = 'rgb(0 0 0 / 80%)'
  context.lineWidth = 3.5
  context.stroke()

  pin ??= new Path2D(PIN_PATH)
  const size = Math.min(context.canvas.width, context.canvas.height) / 600
  context.setTransform(size, 0, 0, -size, projectX(view, u, v), projectY(view, u, v) - 0.01 * view.scale)
  context.translate(-12, -12)
  context.fillStyle = '#1a1a1a'
  context.fill(pin)
  context.resetTransform()
}

/** Sets the transform for drawing in plan units on top of the slab, or `below` plan units under it. */
function layFlat(context: CanvasRenderingContext2D, { scale, x, y }: SlabView, below = 0): void {
  const across = ACROSS * scale
  const down = DOWN * scale
  context.setTransform(across, down, -across, down, x, y + below * scale)
}

/** Draws the table as a pale grid. */
function drawTable(context: CanvasRenderingContext2D, view: SlabView, depth: number): void {
  const far = depth / 2 + 2
  layFlat(context, view, THICKNESS)
  context.beginPath()
  for (let i = -1; i <= 1; i += 0.1) {
    traceLine(context, 2.5 * i, -far, 2.5 * i, far)
    traceLine(context, -2.5, far * i, 2.5, far * i)
  }
  context.resetTransform()
  context.strokeStyle = 'rgb(0 0 0 / 6%)'
  context.lineWidth = 1
  context.stroke()
}

function traceCells(context: CanvasRenderingContext2D, view: SlabView, { cols, rows }: MapGrid): void {
  const edge = rows / cols / 2
  layFlat(context, view)
  context.beginPath()
  for (let col = 0; col <= cols; col++) traceLine(context, col / cols - 0.5, -edge, col / cols - 0.5, edge)
  for (let row = 0; row <= rows; row++) traceLine(context, -0.5, row / cols - edge, 0.5, row / cols - edge)
  context.resetTransform()
}

function traceLine(context: CanvasRenderingContext2D, u1: number, v1: number, u2: number, v2: number): void {
  context.moveTo(u1, v1)
  context.lineTo(u2, v2)
}

/** Traces the outline of the slab's top and sides, with round corners. `lower` moves it down by pixels. */
function traceOutline(context: CanvasRenderingContext2D, view: SlabView, depth: number, sharpness: number, lower = 0) {
  const cornerX = (i: number) => projectX(view, CORNERS[i % 6].u / 2, (CORNERS[i % 6].v * depth) / 2)
  const cornerY = (i: number) =>
    projectY(view, CORNERS[i % 6].u / 2, (CORNERS[i % 6].v * depth) / 2) + CORNERS[i % 6].below * view.scale + lower
  context.beginPath()
  context.moveTo((cornerX(5) + cornerX(0)) / 2, (cornerY(5) + cornerY(0)) / 2)
  for (let i = 0; i < 6; i++) {
    const x = (cornerX(i) + cornerX(i + 1)) / 2
    const y = (cornerY(i) + cornerY(i + 1)) / 2
    context.arcTo(cornerX(i), cornerY(i), x, y, 10 * sharpness)
    context.lineTo(x, y)
  }
  context.closePath()
}
