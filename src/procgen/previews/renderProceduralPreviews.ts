import type { ProceduralCityPlan } from '../ProceduralCityPlan'
import { clearPreviews, publishOverview, publishTilePreview } from '../registry'
import type { MapPicture } from './previewWorker'

let worker: Worker | null = null

/** Starts a worker that draws the maps of a generated city. The maps of the previous one are removed at once. */
export function renderProceduralPreviews({ seed, tilesX, tilesY }: ProceduralCityPlan): void {
  worker?.terminate()
  worker = null
  clearPreviews()
  if (typeof Worker === 'undefined') return // outside a browser
  worker = new Worker(new URL('./previewWorker.ts', import.meta.url), { type: 'module' })
  worker.onmessage = ({ data: { tile, picture } }: MessageEvent<MapPicture>) => {
    if (tile) publishTilePreview(tile, picture)
    else publishOverview(picture)
  }
  worker.postMessage({ seed, tilesX, tilesY })
}
