import assert from 'node:assert/strict'
import type { Browser, Page } from 'playwright-core'
import { appears, flyUnseen, open } from '../tools'

/** Over a real city the game names the area below the bird, and a landmark is discovered when the bird passes it. */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await open(browser, `${address}/?city=amsterdam`)
  await flyUnseen(page)
  const notices = Promise.all([appears(page, '.cards strong'), appears(page, '.area-sign')])
  const name = await passLandmark(page)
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

  await page.evaluate(() => window.game?.pause.pause())
  await page.getByRole('button', { name: 'Settings' }).click()
  await page.locator('select').selectOption({ label: '日本語' })
  await page.waitForFunction((key) => {
    const labels = [...(window.game?.world?.cityGrid.streetLabels?.activeLabels.values() ?? [])].flat()
    return /\p{Script=Han}|\p{Script=Katakana}/u.test(labels.find((label) => label.key === key)?.text() ?? '')
  }, name)
}

/** Moves the bird to a landmark that is not discovered yet, and resolves with the key of the landmark. */
export async function passLandmark(page: Page): Promise<string | undefined> {
  // A game may begin where there is nothing to discover, so the bird first moves to the middle of the city.
  await page.evaluate(() => {
    const { world, store } = window.game ?? {}
    const { max_x = 0, max_z = 0 } = store?.worldConfig.world ?? {}
    world?.playerManager.snapToWorldPosition(max_x / 2, max_z / 2)
  })
  const landmark = await page.waitForFunction(() => {
    const { world, store, view } = window.game ?? {}
    const landmarks = [...(world?.cityGrid.streetLabels?.loadedLandmarks.values() ?? [])].flat()
    return view?.areaNotificationsEnabled && landmarks.find(({ osmRef }) => !store?.discoveredLandmarks.has(osmRef))
  })
  return landmark.evaluate((landmark) => {
    if (!landmark) return
    const { x, z } = landmark.worldPosition
    window.game?.world?.playerManager.playerObject?.position.set(x, 0, z)
    return landmark.osmRef
  })
}
