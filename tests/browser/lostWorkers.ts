/*
 * Breaks both workers of a loaded city, then moves the camera to the opposite corner so that new
 * sections are needed. The test passes once the city is complete there and none of the earlier
 * sections remain.
 */
import assert from 'node:assert/strict'
import type { Browser } from 'playwright-core'
import type { FreeCamera } from '../../src/tools/freeCamera/FreeCamera'

declare const game: FreeCamera

/** When all tasks of the workers fail, the page does their work, and no quarter of the city stays empty. */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 160, height: 90 } })
  await page.goto(`${address}/?seed=7&free`)
  await page.waitForFunction('window.game?.cityGrid.gridSections.size && game.complete')
  const workers = page.workers().filter((worker) => /planWorker|tileWorker/.test(worker.url()))
  assert.equal(workers.length, 2)
  for (const worker of workers) {
    // Without these constructors a task that creates such an array throws, while the worker itself
    // stays alive and keeps answering.
    await worker.evaluate(() => void Object.assign(self, { Float32Array: null, Uint16Array: null }))
  }
  const before = await page.evaluate(() => {
    const { gridSections, config } = game.cityGrid
    const before = [...gridSections.keys()]
    void game.place((config.tilesX - 1) * config.tileSize, 100, (config.tilesY - 1) * config.tileSize)
    return before
  })
  await page.waitForFunction((before) => {
    const { gridSections } = game.cityGrid
    // Sections from before the workers broke must not count, so their keys have to be gone.
    return game.complete && gridSections.size >= 4 && !before.some((key) => gridSections.has(key))
  }, before)
}
