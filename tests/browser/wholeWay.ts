import assert from 'node:assert/strict'
import type { Browser, Page } from 'playwright-core'
import { leave, play } from './game'

/** From the opened page into the sky, back to the menu, and on where the player left; with the keyboard alone. */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 480, height: 270 } })
  page.setDefaultTimeout(120_000) // the machine may be busy, and draws in software
  const errors: Error[] = []
  page.on('pageerror', (error) => errors.push(error))
  await page.goto(address)
  await page.waitForSelector('.splash-screen')
  await page.keyboard.press('Enter')
  await page.waitForSelector('.splash-screen', { state: 'detached' })

  await openBriefing(page)
  await page.keyboard.press('ArrowLeft') // the generated city comes last
  await page.waitForSelector('h1:text-is("?")')
  await page.keyboard.press('Enter')
  await leaveAtTheMap(page)

  await openBriefing(page)
  await page.keyboard.press('Enter')
  await page.click('.map-vignette:has(.bottom.said)') // on with it
  await play(page)
  await page.waitForFunction(() => window.game?.store.hasAutosaveForCity('procedural'))
  const site = await citySite(page)

  await page.keyboard.press('Escape')
  const pauseMenu = page.getByRole('dialog')
  await pauseMenu.waitFor()
  const left = await birdPlace(page)
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  await page.waitForFunction(() => window.game === null)

  await openBriefing(page)
  await page.waitForSelector('h1:text-is("?")') // where the last game was
  await page.getByRole('button', { name: 'Continue' }).press('Enter')
  await play(page)
  assert.deepEqual(await citySite(page), site, 'the same city')
  const back = await birdPlace(page)
  assert.ok(Math.hypot(back.x - left.x, back.z - left.z) < 300, 'near the place where the player left')
  assert.deepEqual(errors, [])
}

async function openBriefing(page: Page) {
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  await page.waitForSelector('.briefing .shown')
}

/** The city is being made behind the map by then. */
async function leaveAtTheMap(page: Page) {
  await page.waitForSelector('.map-vignette .top.said')
  await leave(page)
  await page.waitForTimeout(2000)
  assert.equal(await page.locator('.world-canvas').count(), 0)
}

/** Every generated city has its own place in the sea. */
const citySite = (page: Page) => page.evaluate(() => window.game?.store.worldConfig.geographicBounds)

const birdPlace = (page: Page) =>
  page.evaluate(() => {
    const { x, z } = window.game?.world?.playerManager.playerObject?.position ?? { x: 0, z: 0 }
    return { x, z }
  })
