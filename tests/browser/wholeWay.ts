import assert from 'node:assert/strict'
import type { Browser, Page } from 'playwright-core'
import { drawCity, flyUnseen, leave, meetSoulmate, play } from '../tools'

declare global {
  interface Window {
    /** Shaders that ask for less than full precision: the name of each, and the line that does it. */
    coarseShaders: string[]
  }
}

/**
 * The keyboard alone leads from the opened page into a game, back to the menu, on with the saved game and to the
 * ending.
 */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 320, height: 180 } })
  const errors: Error[] = []
  page.on('pageerror', (error) => errors.push(error))
  await collectCoarseShaders(page)
  await page.goto(address)
  await openBriefing(page)
  await page.keyboard.press('ArrowLeft') // to the generated city, the last in the list
  await page.waitForSelector('h1:text-is("?")')
  await page.keyboard.press('NumpadEnter')
  await leaveAtTheMap(page)

  await openBriefing(page)
  await page.keyboard.press('Enter')
  await play(page)
  await page.waitForFunction(() => window.game?.store.hasAutosaveForCity('procedural'))
  const site = await citySite(page)

  await turnBird(page)
  const map = page.getByRole('dialog')
  await cooMeanwhile(page, async () => {
    await page.keyboard.press('Escape')
    await map.waitFor()
    await page.waitForTimeout(1000)
    assert.equal(await page.evaluate(() => window.game?.store.isPaused), true, 'coos press no button of the map')
  })
  const left = await birdPlace(page)
  await map.getByRole('button', { name: 'Back to Menu' }).press('Enter')
  await page.waitForFunction(() => window.game === null)

  await openBriefing(page)
  await page.waitForSelector('h1:text-is("?")') // the city of the last game
  await page.getByRole('button', { name: 'Continue' }).press('Enter')
  await flyUnseen(page)
  assert.deepEqual(await citySite(page), site, 'the same city')
  const back = await birdPlace(page)
  assert.ok(Math.hypot(back.x - left.x, back.z - left.z) < 300, 'near the place where the player left')
  assert.ok(Math.abs(back.heading - left.heading) < 0.8, 'in the same direction')

  const choices = page.locator('.ending .stats:not([inert])')
  await cooMeanwhile(page, async () => {
    await meetSoulmate(page)
    await choices.waitFor()
    await page.waitForTimeout(1000)
    assert.equal(await choices.count(), 1, 'coos press no button of the ending')
  })
  await page.waitForTimeout(400)
  await page.keyboard.press('Space')
  await choices.waitFor({ state: 'detached' })
  assert.deepEqual(errors, [])
  assert.deepEqual(await page.evaluate(() => window.coarseShaders), [])
}

/**
 * Collects shaders that ask for low precision. Phones and Safari then use 16 bits, which is too coarse for a bird that
 * is kilometres from the middle of the world. Desktop browsers ignore the request, so that no picture here would show
 * the fault.
 */
const collectCoarseShaders = (page: Page) =>
  page.addInitScript(() => {
    window.coarseShaders = []
    const { shaderSource } = WebGL2RenderingContext.prototype
    WebGL2RenderingContext.prototype.shaderSource = function (shader, source) {
      const [coarse] = /.*\b(mediump|lowp)\b.*/.exec(source) ?? []
      if (coarse) window.coarseShaders.push(`${/SHADER_NAME .*/.exec(source)}: ${coarse}`)
      shaderSource.call(this, shader, source)
    }
  })

/** Opens the briefing with the Enter key, which stays down and repeats: that must not start the game. */
async function openBriefing(page: Page) {
  await page.waitForSelector('.start-menu.revealed')
  await page.waitForTimeout(350) // before that, presses count for the previous screen
  await page.keyboard.press('ArrowDown')
  await page.keyboard.down('Enter')
  await page.waitForSelector('.briefing .shown')
  for (let repeat = 0; repeat < 3; repeat++) await page.keyboard.down('Enter')
  await page.keyboard.up('Enter')
}

/** Presses the space bar every 80 ms until `meanwhile` is done, without waiting for answers of a busy page. */
async function cooMeanwhile(page: Page, meanwhile: () => Promise<void>) {
  await drawCity(page, false)
  const fingers = await page.context().newCDPSession(page)
  const space = { code: 'Space', key: ' ', windowsVirtualKeyCode: 32 }
  let last: Promise<unknown> = Promise.resolve()
  const press = () => {
    void fingers.send('Input.dispatchKeyEvent', { type: 'keyDown', text: ' ', ...space })
    last = fingers.send('Input.dispatchKeyEvent', { type: 'keyUp', ...space })
  }
  const hammer = setInterval(press, 80)
  await meanwhile().finally(() => clearInterval(hammer))
  await last
}

/** Leaves the game while a map is shown and the city is being made behind it. The city must not appear later. */
async function leaveAtTheMap(page: Page) {
  await page.waitForSelector('.map-vignette .top.said')
  await leave(page)
  await page.waitForTimeout(2000)
  assert.equal(await page.locator('.world-canvas').count(), 0)
}

/** Geographic bounds of the city, by which one generated city can be told from another. */
const citySite = (page: Page) => page.evaluate(() => window.game?.store.worldConfig.geographicBounds)

/** Turns the bird away from the city's middle, where a new game heads. */
const turnBird = (page: Page) =>
  page.evaluate(() => {
    const { playerManager: flight } = window.game?.world ?? {}
    if (!flight?.playerObject) return
    flight.playerObject.rotation.y += 2
    flight.syncLoadedState(flight.playerObject.rotation.y)
  })

const birdPlace = (page: Page) =>
  page.evaluate(() => {
    const { position, rotation } = window.game?.world?.playerManager.playerObject ?? {}
    return { x: position?.x ?? 0, z: position?.z ?? 0, heading: rotation?.y ?? 0 }
  })
