import assert from 'node:assert/strict'
import type { Howl } from 'howler'
import type { Browser } from 'playwright-core'
import { openScript } from './sound'

declare global {
  interface Window {
    setHidden(isHidden: boolean): void
  }
}

export { flags } from './firstClick' // no sound before the first touch

/**
 * Music and wind are silent while the page of a phone is hidden, even if the first touch allows sound just then, and go
 * on where they were when it is shown again. The theme is streamed, the wind is decoded.
 */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 180, height: 320 }, hasTouch: true, isMobile: true })
  await page.addInitScript(() => {
    window.setHidden = (isHidden) => {
      Object.defineProperty(document, 'hidden', { value: isHidden, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }
  })
  const files = ['title_screen_theme', 'wind-bed-loop']
  const loaded = Promise.all(files.map((file) => page.waitForResponse(new RegExp(file))))
  await openScript(
    page,
    address,
    'setHidden(true); audio.wakeSound(); audio.startTitleTheme(); audio.startAmbientLoop()',
  )
  await loaded
  await page.touchscreen.tap(90, 160)
  await page.waitForFunction(() => window.Howler.ctx.state === 'running')
  await page.waitForTimeout(1000)

  /** The second at which each sound is, or null for one that doesn't play. */
  const places = () =>
    page.evaluate(() => {
      const { _howls } = window.Howler as unknown as { _howls: Howl[] }
      return _howls.map((sound) => (sound.playing() ? sound.seek() : null))
    })
  const setHidden = (isHidden: boolean) => page.evaluate((isHidden) => window.setHidden(isHidden), isHidden)
  assert.deepEqual(await places(), [null, null])

  await setHidden(false)
  await page.waitForTimeout(3000)
  const before = await places()
  await setHidden(true)
  await page.waitForTimeout(5000)
  assert.deepEqual(await places(), [null, null])
  await setHidden(false)
  await page.waitForTimeout(500)
  const after = await places()
  for (const i of [0, 1]) {
    const [from, to] = [Number(before[i]), Number(after[i])]
    assert(from > 0 && to > from && to < from + 4, `${files[i]} was at ${from} s and is at ${to} s`)
  }
}
