import { PROCEDURAL_ORIGIN_TILE, PROCEDURAL_ZOOM } from '@/core/proceduralTiles'
import { tileKey } from '@/core/tileMaths'
import type { ProceduralCityPlan } from '../ProceduralCityPlan'
import {
  clearPreviews,
  getProceduralPlan,
  PROC_PREVIEW_PALETTE,
  PROC_PREVIEW_TILE_PX,
  publishOverview,
  publishTilePreview,
  strokePolyline,
} from '../registry'
import { CELL_REACH, drawPreviewRegion, fillPolygonPath } from './drawPreviewRegion'

/** Of every frame, milliseconds. */
const FRAME_BUDGET = 6
/** Pixels along its longer side. */
const OVERVIEW_SIZE = 2048

/** The city whose pictures are being made. */
let current = new AbortController()

/** Draws the maps of the current city in the spare time of the coming frames. Those of the city before it are gone. */
export function renderProceduralPreviews(): void {
  current.abort()
  current = new AbortController()
  clearPreviews()
  const plan = getProceduralPlan()
  if (!plan || typeof document === 'undefined') return

  const { signal } = current
  const work = drawPreviews(plan, signal)
  const onFrame = () => {
    const deadline = performance.now() + FRAME_BUDGET
    do if (signal.aborted || work.next().done) return
    while (performance.now() < deadline)
    requestAnimationFrame(onFrame)
  }
  requestAnimationFrame(onFrame)
}

function* drawPreviews(plan: ProceduralCityPlan, signal: AbortSignal): Generator<void, void> {
  const { tilesX, tilesY, tileSize } = plan
  const overview = drawOverview(plan)
  // The first picture takes longer to encode than small cities take to draw: only the latest one counts.
  let latest = 0
  const encodeOverview = () => {
    const turn = ++latest
    encode(overview.canvas, 0.86, signal, (picture) => turn === latest && publishOverview(picture))
  }
  encodeOverview()
  yield

  const tile = createCanvas(PROC_PREVIEW_TILE_PX, PROC_PREVIEW_TILE_PX)
  for (let gz = 0; gz < tilesY; gz++) {
    for (let gx = 0; gx < tilesX; gx++) {
      const [minX, minZ, maxX, maxZ] = [gx, gz, gx + 1, gz + 1].map((i) => i * tileSize)
      yield* plan.preparePreview(minX - CELL_REACH, minZ - CELL_REACH, maxX + CELL_REACH, maxZ + CELL_REACH)
      const scale = PROC_PREVIEW_TILE_PX / tileSize
      tile.setTransform(scale, 0, 0, scale, -minX * scale, -minZ * scale)
      drawPreviewRegion(tile, plan, minX, minZ, maxX, maxZ, 1 / scale)
      overview.drawImage(tile.canvas, minX, minZ, tileSize, tileSize)
      const key = tileKey(PROCEDURAL_ZOOM, PROCEDURAL_ORIGIN_TILE.x + gx, PROCEDURAL_ORIGIN_TILE.y + gz)
      encode(tile.canvas, 0.82, signal, (picture) => publishTilePreview(key, picture))
      yield
    }
  }
  encodeOverview()
}

/** Water and main roads: what can be drawn at once. The tiles are laid over it as they are done. */
function drawOverview(plan: ProceduralCityPlan): CanvasRenderingContext2D {
  const { worldW, worldH } = plan
  const colors = PROC_PREVIEW_PALETTE
  const scale = OVERVIEW_SIZE / Math.max(worldW, worldH)
  const context = createCanvas(Math.max(1, Math.round(worldW * scale)), Math.max(1, Math.round(worldH * scale)))
  context.scale(scale, scale)
  context.fillStyle = colors.bg
  context.fillRect(0, 0, worldW, worldH)
  context.fillStyle = colors.water
  for (const poly of plan.getWaterPolys(0, 0, worldW, worldH)) fillPolygonPath(context, poly)

  const roads = plan.getRoadPolylines(0, 0, worldW, worldH)
  const strokeRoads = (color: string, widthOf: (width: number) => number) => {
    context.strokeStyle = color
    for (const { width, points } of roads) {
      context.lineWidth = widthOf(width)
      strokePolyline(context, points)
    }
  }
  context.lineCap = 'round'
  strokeRoads(colors.arterialCasing, (width) => width + 1.1 / scale)
  strokeRoads(colors.arterial, (width) => Math.max(width, 1.3 / scale))
  return context
}

function createCanvas(width: number, height: number): CanvasRenderingContext2D {
  const canvas = document.createElement('canvas')
  canvas.width = width
  canvas.height = height
  // Every picture is read back to be encoded, which a canvas on the graphics card would make the game wait for.
  const context = canvas.getContext('2d', { alpha: false, willReadFrequently: true })
  if (!context) throw new Error('This browser has no 2D canvas.')
  return context
}

/** The canvas may be drawn on again at once. */
function encode(
  canvas: HTMLCanvasElement,
  quality: number,
  signal: AbortSignal,
  publish: (picture: Blob) => unknown,
): void {
  canvas.toBlob((picture) => picture && !signal.aborted && publish(picture), 'image/webp', quality)
}
