import assert from 'node:assert/strict'
import type { Browser } from 'playwright-core'
import type { FreeCamera } from '../../src/tools/freeCamera/FreeCamera'

declare const game: FreeCamera

/** What a flight over the city has put onto the graphics card is given back. */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 160, height: 90 } })
  await page.goto(`${address}/?seed=5&free`)
  await page.waitForFunction('window.game')
  const [first, later] = await page.evaluate(async () => {
    const { tilesX, tilesY, tileSize } = game.cityGrid.config
    const over = (gx: number, gz: number) => game.still(gx * tileSize, 100, gz * tileSize, 0, -30)
    const flyOutAndBack = async () => {
      for (const gx of [2, 3, tilesX - 1]) await over(gx, tilesY / 2)
      return over(1, 1)
    }
    return [await flyOutAndBack(), await flyOutAndBack()]
  })
  assert.ok(first.geometries > 10)
  assert.deepEqual(later, first)
}
