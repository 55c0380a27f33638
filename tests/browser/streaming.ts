import assert from 'node:assert/strict'
import type { Browser } from 'playwright-core'
import type { FreeCamera } from '../../src/tools/freeCamera/FreeCamera'

declare const game: FreeCamera

/** What a view of each city may cost the graphics card on average. Whoever needs more says so here. */
const MOST = {
  'seed=5': { triangles: 200_000, calls: 30 },
  'city=london': { triangles: 230_000, calls: 40 },
}

/** A city is light, and what a flight over it has put onto the graphics card is given back. */
export default async function (browser: Browser, address: string): Promise<void> {
  for (const [city, most] of Object.entries(MOST)) {
    const page = await browser.newPage({ viewport: { width: 160, height: 90 } })
    page.setDefaultTimeout(120_000) // the machine may be busy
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
      return [await flyOutAndBack(), await flyOutAndBack()]
    })
    assert.ok(first[0].geometries > 10)
    assert.deepEqual(later, first)
    for (const cost of ['triangles', 'calls'] as const) {
      const mean = first.reduce((sum, view) => sum + view[cost], 0) / first.length
      assert.ok(mean < most[cost], `${city}: ${Math.round(mean)} ${cost}`)
    }
    await page.close()
  }
}
