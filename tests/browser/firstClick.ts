import assert from 'node:assert/strict'
import type { Browser } from 'playwright-core'
import { openScript } from './sound'

declare global {
  interface Window {
    /** How many copies of the title theme are streamed right now. */
    countThemes(): number
  }
}

/** The ordinary rule, which other tests are spared: no page may sound before somebody has clicked. */
export const flags = ['--autoplay-policy=document-user-activation-required']

/**
 * The title theme waits for the first click, and then plays once. The page starts it by itself and says when the browser
 * has refused it, since a call of `page.evaluate` counts as a click.
 */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 320, height: 180 } })
  await page.addInitScript(() => {
    const { play } = HTMLMediaElement.prototype
    const themes = new Set<HTMLMediaElement>()
    HTMLMediaElement.prototype.play = async function () {
      if (this.src.includes('title_screen_theme')) themes.add(this)
      await play.call(this).catch((error) => {
        if (themes.has(this)) console.log('refused')
        throw error
      })
    }
    window.countThemes = () => [...themes].filter(({ paused, currentTime }) => !paused && currentTime > 0).length
  })
  const refusal = page.waitForEvent('console', (message) => message.text() === 'refused')
  await openScript(page, address, 'audio.startTitleTheme(); audio.wakeSound()')
  await refusal
  await page.mouse.click(100, 100)
  await page.waitForFunction(() => window.countThemes())
  await page.waitForTimeout(1000)
  assert.equal(await page.evaluate(() => window.countThemes()), 1)
}
