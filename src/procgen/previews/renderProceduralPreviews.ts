import type { ProceduralCityPlan } from '../ProceduralCityPlan'
import { clearPreviews, publishOverview, publishTilePreview } from '../registry'
import type { MapPicture } from './previewWorker'

let worker: Worker | null = null

/** Has the maps of a generated city drawn beside the game. Those of the city before it are gone at once. */
export function renderProceduralPreviews({ seed, tilesX, tilesY }: ProceduralCityPlan): void {
  worker?.terminate()
  worker = null
  clearPreviews()
  if (typeof Worker === 'undefined') return // no page, no maps
  worker = new Worker(new URL('./previewWorker.ts', import.meta.url), { type: 'module' })
  worker.onmessage = ({ data: { tile, picture } }: MessageEvent<MapPicture>) => {
    if (tile) publishTilePreview(tile, picture)
    else publishOverview(picture)
  }
  worker.postMessage({ seed, tilesX, tilesY })
}
