import assert from 'node:assert/strict'
import type { Browser } from 'playwright-core'
import { CITY, flyUnseen, open } from '../tools'

/** On a touch screen the joystick steers the bird, and taps on the small map and on the postcard work. */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await open(browser, address + CITY, {
    isMobile: true,
    hasTouch: true,
    viewport: { width: 560, height: 320 },
  })
  await flyUnseen(page)
  const box = await page.locator('.virtual-joystick').boundingBox()
  assert.ok(box)
  const center = { x: box.x + box.width / 2, y: box.y + box.height / 2 }
  const fingers = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    fingers.send('Input.dispatchTouchEvent', { type, touchPoints })
  const stick = () => page.evaluate(() => window.game?.world?.inputHandler.getAnalogInput())
  await touch('touchStart', center)
  await touch('touchMove', { x: center.x + 80, y: center.y })
  assert.deepEqual(await stick(), { stickX: 1, stickY: 0, active: true })
  await touch('touchEnd')
  assert.equal((await stick())?.active, false)

  const width = () => page.evaluate(() => window.game?.world?.renderer.domElement.width)
  const full = await width()
  await page.locator('.minimap-container--tappable').tap({ force: true })
  await page.waitForFunction(() => window.game?.world?.renderer.domElement.width === 8)
  await page.evaluate(() => window.game?.pause.resume())
  await page.waitForFunction((before) => window.game?.world?.renderer.domElement.width === before, full)

  await page.evaluate(() => window.game?.dove.showPostcardCelebration())
  await page.locator('.postcard').tap()
  await page.waitForSelector('.postcard', { state: 'detached' })
}
