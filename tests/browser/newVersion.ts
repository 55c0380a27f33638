import assert from 'node:assert/strict'
import type { Browser } from 'playwright-core'
import { skipSplash } from '../tools'

/** A page that stood open while a new version took its files away says so at the start of a game, and opens again. */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 480, height: 270 } })
  await page.route('**/src/game/Game.vue*', (route) => route.fulfill({ status: 404 }))
  await page.goto(address)
  await skipSplash(page)

  const start = page.getByRole('button', { name: 'Single Player' })
  const answerTo = async (isAgreed: boolean) => {
    const asked = page.waitForEvent('dialog')
    await start.dispatchEvent('click') // the title scene may lie over it
    const dialog = await asked
    assert.match(dialog.message(), /newer version/)
    await (isAgreed ? dialog.accept() : dialog.dismiss())
  }
  await answerTo(false)
  await start.waitFor() // the menu is back, and can be used
  const opened = page.waitForEvent('load')
  await answerTo(true)
  await opened
}
