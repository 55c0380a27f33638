import assert from 'node:assert/strict'
import type { Browser } from 'playwright-core'

/** Wind and title theme start over without a gap or a click, in the samples that the browser decodes. */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 320, height: 180 } })
  await page.goto(address)
  for (const file of ['wind-bed-loop', 'title_screen_theme']) {
    const seam = await page.evaluate(async (url) => {
      const file = await (await fetch(url)).arrayBuffer()
      const buffer = await new OfflineAudioContext(2, 1, 48_000).decodeAudioData(file)
      const sound = buffer.getChannelData(0)
      const at = (i: number) => sound[(i + sound.length) % sound.length]
      // The largest step between two samples, and the mean amplitude, in `length` samples after `from`.
      const stretch = (from: number, length: number) => {
        let step = 0
        let height = 0
        for (let i = from; i < from + length; i++) {
          step = Math.max(step, Math.abs(at(i + 1) - at(i)))
          height += Math.abs(at(i)) / length
        }
        return { step, height }
      }
      return { over: stretch(-240, 480), before: stretch(-9600, 9000), after: stretch(600, 9000) }
    }, `${address}/audio/soundtrack/${file}.mp3`)
    const { over, before, after } = seam
    const told = `${file}: ${JSON.stringify(seam)}`
    assert(over.step < 1.5 * Math.max(before.step, after.step), `a click in the seam of ${told}`)
    assert(over.height > 0.3 * Math.min(before.height, after.height), `a gap in the seam of ${told}`)
  }
}
