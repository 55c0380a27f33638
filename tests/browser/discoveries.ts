import assert from 'node:assert/strict'
import type { Browser } from 'playwright-core'
import { appears, open, play } from './game'

/** Over a real city the bird reads where it is, and whoever passes a landmark discovers it. */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await open(browser, `${address}/?city=amsterdam`)
  await play(page)
  await page.waitForFunction(() => {
    const { cityGrid } = window.game?.world ?? {}
    return window.game?.view.areaNotificationsEnabled && cityGrid?.streetLabels?.loadedLandmarks.size
  })
  const notices = Promise.all([appears(page, '.cards strong'), appears(page, '.area-sign')])
  const name = await page.evaluate(() => {
    const { world, store } = window.game ?? {}
    const labels = world?.cityGrid.streetLabels
    const isNew = ({ osmRef }: { osmRef: string }) => !store?.discoveredLandmarks.has(osmRef)
    const landmark = [...(labels?.loadedLandmarks.values() ?? [])].flat().find(isNew)
    if (landmark) world?.playerManager.playerObject?.position.set(landmark.worldPosition.x, 0, landmark.worldPosition.z)
    return landmark?.osmRef
  })
  await notices
  const found = await page.evaluate((key = '') => {
    const { store, world, view } = window.game ?? {}
    return [
      store?.discoveredLandmarks.has(key),
      world?.cityGrid.streetLabels?.discoveredLandmarkNames.has(key),
      view?.celebrations,
    ]
  }, name)
  assert.deepEqual(found.slice(0, 2), [true, true])
  assert.ok(Number(found[2]) > 0)

  await page.evaluate(() => window.game?.dove.showPostcardCelebration())
  await page.waitForSelector('.postcard .city')
  await page.keyboard.press('Escape')
  await page.waitForSelector('.postcard', { state: 'detached' })
  assert.equal(await page.evaluate(() => window.game?.store.isPaused), false)

  await page.evaluate(() => window.game?.pause.toggle())
  await page.getByRole('button', { name: 'Settings' }).click()
  await page.locator('select').selectOption({ label: '日本語' })
  await page.waitForFunction((key) => {
    const labels = [...(window.game?.world?.cityGrid.streetLabels?.activeLabels.values() ?? [])].flat()
    return /\p{Script=Han}|\p{Script=Katakana}/u.test(labels.find((label) => label.key === key)?.text() ?? '')
  }, name)
}
