import assert from 'node:assert/strict'
import type { Browser } from 'playwright-core'
import { skipSplash } from '../tools'

/**
 * A new version may remove files that an open page has yet to load. Each click that needs them then asks the player to
 * reload the page.
 */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 480, height: 270 } })
  await page.route(/(Game|MultiplayerLobby|MainMenuSettings|CreditsWindow|MainMenuScene)\.vue/, (route) =>
    route.fulfill({ status: 404 }),
  )
  const questions: string[] = []
  let isAgreed = false
  page.on('dialog', (dialog) => {
    questions.push(dialog.message())
    void (isAgreed ? dialog.accept() : dialog.dismiss())
  })
  await page.goto(address)
  await skipSplash(page)
  assert.deepEqual(questions, [], 'nobody is asked before a click')

  for (const [i, name] of ['Single Player', 'Multiplayer', 'Settings', 'Credits'].entries()) {
    const asked = page.waitForEvent('dialog')
    await page.getByRole('button', { name }).dispatchEvent('click')
    await asked
    await page.getByRole('button', { name }).waitFor() // the menu can still be used
    assert.equal(questions.length, i + 1, name)
  }
  for (const question of questions) assert.match(question, /newer version/)

  isAgreed = true
  const opened = page.waitForEvent('load')
  await page.getByRole('button', { name: 'Settings' }).dispatchEvent('click')
  await opened
}
