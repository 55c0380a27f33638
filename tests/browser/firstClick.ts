import assert from 'node:assert/strict'
import type { Browser } from 'playwright-core'
import { openScript } from './sound'

declare global {
  interface Window {
    /** How many copies of the title theme play right now. */
    countThemes(): number
  }
}

/** The browser's normal rule, which is switched off in other tests: no sound before the first click. */
export const flags = ['--autoplay-policy=document-user-activation-required']

/**
 * The title theme waits for the first click, and then plays once. A script of the page starts it and logs that the
 * browser has refused, since a call of `page.evaluate` would count as a click.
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
