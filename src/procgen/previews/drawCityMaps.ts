import { PROCEDURAL_ORIGIN_TILE, PROCEDURAL_ZOOM } from '@/core/proceduralTiles'
import { tileKey } from '@/core/tileMaths'
import type { ProceduralCityPlan } from '../ProceduralCityPlan'
import { drawOverview, drawPreviewRegion } from './drawMaps'

/** The map of one tile, or of the whole city when `tile` is null. */
export interface MapPicture {
  tile: string | null
  picture: Blob
}

/** Size of a tile's map, pixels. */
const TILE_SIZE = 512
/** Longer side of the whole city's map, pixels. */
const OVERVIEW_SIZE = 2048

/** Draws all maps of a generated city. That of the whole city comes first, and once more with all details in the end. */
export async function* drawCityMaps(plan: ProceduralCityPlan): AsyncGenerator<MapPicture> {
  const { tilesX, tilesY, tileSize, worldW, worldH } = plan
  const overviewScale = OVERVIEW_SIZE / Math.max(worldW, worldH)
  const overview = createCanvas(Math.round(worldW * overviewScale), Math.round(worldH * overviewScale))
  overview.scale(overviewScale, overviewScale)
  drawOverview(overview, plan, 1 / overviewScale)
  yield { tile: null, picture: await encode(overview, 0.86) }

  const tile = createCanvas(TILE_SIZE, TILE_SIZE)
  const scale = TILE_SIZE / tileSize
  for (let gz = 0; gz < tilesY; gz++) {
    for (let gx = 0; gx < tilesX; gx++) {
      const [x, z] = [gx * tileSize, gz * tileSize]
      tile.setTransform(scale, 0, 0, scale, -x * scale, -z * scale)
      drawPreviewRegion(tile, plan, x, z, x + tileSize, z + tileSize, 1 / scale)
      overview.drawImage(tile.canvas, x, z, tileSize, tileSize)
      const key = tileKey(PROCEDURAL_ZOOM, PROCEDURAL_ORIGIN_TILE.x + gx, PROCEDURAL_ORIGIN_TILE.y + gz)
      yield { tile: key, picture: await encode(tile, 0.82) }
    }
  }
  yield { tile: null, picture: await encode(overview, 0.86) }
}

function createCanvas(width: number, height: number): OffscreenCanvasRenderingContext2D {
  // Every picture is read back to be encoded, which is slow for a canvas on the graphics card.
  const context = new OffscreenCanvas(width, height).getContext('2d', { alpha: false, willReadFrequently: true })
  if (!context) throw new Error('There is no memory for the maps.')
  return context
}

const encode = ({ canvas }: OffscreenCanvasRenderingContext2D, quality: number): Promise<Blob> =>
  canvas.convertToBlob({ type: 'image/webp', quality })
