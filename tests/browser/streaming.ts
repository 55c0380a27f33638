import assert from 'node:assert/strict'
import type { Browser } from 'playwright-core'
import type { FreeCamera } from '../../src/tools/freeCamera/FreeCamera'

declare const game: FreeCamera

/**
 * Limits for what a view of each city costs the graphics card, on average. A change that needs more has to raise them
 * here.
 */
const LIMITS = {
  'seed=5': { triangles: 165_000, calls: 30 },
  'city=london': { triangles: 185_000, calls: 40 },
}

/**
 * A view of each city stays within its limits, and the graphics card holds no more after another flight over the city
 * than after the one before.
 */
export default async function (browser: Browser, address: string): Promise<void> {
  for (const [city, limits] of Object.entries(LIMITS)) {
    const page = await browser.newPage({ viewport: { width: 160, height: 90 } })
    await page.goto(`${address}/?${city}&free`)
    await page.waitForFunction('window.game')
    const [first, later] = await page.evaluate(async () => {
      const { tilesX, tilesY, tileSize } = game.cityGrid.config
      const over = (gx: number, gz: number) => game.still(gx * tileSize, 100, gz * tileSize, 0, -30)
      const flyOutAndBack = async () => {
        const views = []
        for (const gx of [2, 3, tilesX - 1]) views.push(await over(gx, tilesY / 2))
        return [...views, await over(1, 1)]
      }
      await flyOutAndBack() // models that all tiles share are loaded when they are first seen
      return [await flyOutAndBack(), await flyOutAndBack()]
    })
    assert.ok(first[0].geometries > 10)
    assert.deepEqual(later, first)
    for (const cost of ['triangles', 'calls'] as const) {
      const mean = first.reduce((sum, view) => sum + view[cost], 0) / first.length
      assert.ok(mean < limits[cost], `${city}: ${Math.round(mean)} ${cost}`)
    }
    await page.close()
  }
}
