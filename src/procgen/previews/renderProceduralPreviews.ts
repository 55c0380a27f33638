import type { ProceduralCityPlan } from '../ProceduralCityPlan'
import { clearPreviews, publishOverview, publishTilePreview } from '../registry'
import { drawCityMaps, type MapPicture } from './drawCityMaps'

let worker: Worker | null = null

/**
 * Starts a worker that draws the maps of a generated city. The maps of the previous one are removed at once. If the
 * worker fails, the page draws them.
 */
export function renderProceduralPreviews(plan: ProceduralCityPlan): void {
  worker?.terminate()
  worker = null
  clearPreviews()
  if (typeof Worker === 'undefined') return // outside a browser
  const { seed, tilesX, tilesY } = plan
  const own = new Worker(new URL('./previewWorker.ts', import.meta.url), { type: 'module' })
  worker = own
  own.onmessage = ({ data }: MessageEvent<MapPicture>) => publish(data)
  own.onerror = async ({ message }) => {
    console.warn('[Maps] The worker failed. The page draws the maps of the city.', message || 'It did not start.')
    own.terminate()
    clearPreviews()
    for await (const map of drawCityMaps(plan)) {
      if (worker !== own) return // another city has begun
      publish(map)
    }
  }
  own.postMessage({ seed, tilesX, tilesY })
}

function publish({ tile, picture }: MapPicture): void {
  if (tile) publishTilePreview(tile, picture)
  else publishOverview(picture)
}
