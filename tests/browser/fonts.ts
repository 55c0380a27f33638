import assert from 'node:assert/strict'
import type { Browser } from 'playwright-core'

/**
 * Both pages have the game's own font for every alphabet that it covers. Signs and labels are drawn only once, so that
 * they would never show a font that loads too late.
 */
export default async function (browser: Browser, address: string, built: string): Promise<void> {
  for (const url of [address, built]) {
    const page = await browser.newPage({ viewport: { width: 320, height: 180 } })
    await page.goto(url)
    const faces = await page.evaluate(async () => {
      const loaded = await document.fonts.load('900 20px Overpass', 'Größe Łódź Привет')
      return loaded.map(({ status, weight }) => `${weight} ${status}`)
    })
    assert.deepEqual(faces, Array(3).fill('900 loaded'), url)
  }
}
