/*
 * Replaces the worker by one that fails as soon as it gets its message, and waits until the page
 * itself has published the maps. The canvas is blank, since only the existence of the addresses is
 * checked.
 */
import { expect, test, vi } from 'vitest'
import { PROCEDURAL_ORIGIN_TILE, PROCEDURAL_ZOOM } from '@/core/proceduralTiles'
import { tileKey } from '@/core/tileMaths'
import { ProceduralCityPlan } from '../ProceduralCityPlan'
import { getProceduralOverviewUrl, getProceduralPreviewTileUrl } from '../registry'
import { renderProceduralPreviews } from './renderProceduralPreviews'

/** A canvas on which everything can be drawn, and nothing is seen. */
class BlankCanvas {
  getContext() {
    // The `set` trap has to return true: in a module, a refused assignment to `fillStyle` and the
    // like throws.
    return new Proxy({}, { get: (_, name) => (name === 'canvas' ? this : () => {}), set: () => true })
  }
  async convertToBlob() {
    return new Blob()
  }
}

test('the page draws the maps of a generated city if the worker fails', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.stubGlobal('OffscreenCanvas', BlankCanvas)
  vi.stubGlobal(
    'Worker',
    class {
      onerror?: (event: { message: string }) => void
      postMessage() {
        // The error comes in a later task, after `renderProceduralPreviews` has returned.
        setTimeout(() => this.onerror?.({ message: 'no memory' }))
      }
      terminate() {}
    },
  )
  const plan = new ProceduralCityPlan(7)
  renderProceduralPreviews(plan)
  expect(getProceduralOverviewUrl()).toBeNull()
  const { x, y } = PROCEDURAL_ORIGIN_TILE
  const last = tileKey(PROCEDURAL_ZOOM, x + plan.tilesX - 1, y + plan.tilesY - 1)
  await vi.waitFor(() => expect(getProceduralPreviewTileUrl(last)).not.toBeNull(), { timeout: 20_000 })
  expect(getProceduralOverviewUrl()).not.toBeNull()
})
