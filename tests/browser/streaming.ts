import assert from 'node:assert/strict'
import type { Browser } from 'playwright-core'
import type { FreeCamera } from '../../src/tools/freeCamera/FreeCamera'

declare const game: FreeCamera

/** What a flight over the city has put onto the graphics card is given back. */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 160, height: 90 } })
  await page.goto(`${address}/?seed=5&free`)
  await page.waitForFunction('window.game?.complete', undefined, { timeout: 120_000 })
  const [first, later] = await page.evaluate(async () => {
    const { renderer, scene, camera, cityGrid } = game
    const { tileSize } = cityGrid.config
    const { x, y, z } = camera.position
    renderer.setAnimationLoop(null)
    const memoryAt = async (column: number, row: number) => {
      await game.place(x + column * tileSize, y, z + row * tileSize, 0, -30)
      await new Promise((resolve) => setTimeout(resolve, 200)) // the buildings' shadows follow
      renderer.render(scene, camera)
      return { ...renderer.info.memory, programs: renderer.info.programs?.length }
    }
    const flyOutAndBack = async () => {
      for (const column of [1, 2, 5]) await memoryAt(column, -1)
      return memoryAt(0, 0)
    }
    return [await flyOutAndBack(), await flyOutAndBack()]
  })
  assert.ok(first.geometries > 10)
  assert.deepEqual(later, first)
}
