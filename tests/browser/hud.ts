import assert from 'node:assert/strict'
import type { Browser, BrowserContextOptions, Page } from 'playwright-core'
import { flyUnseen } from '../tools'

/** The small map follows the bird, the tutorial names the keys of the player's own keyboard, and a tap counts once. */
export default async function (browser: Browser, address: string): Promise<void> {
  const desk = await fly(browser, `${address}/?seed=7`, { viewport: { width: 800, height: 450 } })
  await learnsOnFrenchKeys(desk)
  await turnsTheMap(desk)
  await changesOnlyTheMap(desk)
  const phone = { viewport: { width: 360, height: 640 }, hasTouch: true, isMobile: true }
  await pausesByTap(await fly(browser, `${address}/?seed=7&mobile=1`, phone))
}

/** Starts a game with a French keyboard. Nothing is drawn but the page. */
async function fly(browser: Browser, url: string, options: BrowserContextOptions): Promise<Page> {
  const page = await browser.newPage(options)
  page.on('pageerror', (error) => console.error(error))
  await page.addInitScript(() => {
    const printed = new Map([
      ['KeyW', 'z'],
      ['KeyA', 'q'],
      ['KeyS', 's'],
      ['KeyD', 'd'],
    ])
    Object.defineProperty(navigator, 'keyboard', { value: { getLayoutMap: async () => printed } })
  })
  await page.goto(url)
  await flyUnseen(page)
  return page
}

async function learnsOnFrenchKeys(page: Page): Promise<void> {
  await page.evaluate(() => window.game?.tutorial.begin())
  await page.waitForSelector('.tutorial-line kbd')
  assert.deepEqual(await page.locator('.tutorial-line kbd').allInnerTexts(), ['Z', 'Q', 'S', 'D'])
  const pressed = page.waitForFunction(() => document.querySelector('kbd.pressed')?.textContent)
  await page.keyboard.down('KeyW')
  assert.equal(await (await pressed).jsonValue(), 'Z')
  await page.waitForSelector('.tutorial-line:has-text("to coo")')
  await page.keyboard.up('KeyW')
  await page.keyboard.press('Space')
  await page.waitForSelector('.tutorial-line:has-text("altitude")')
  await page.evaluate(() => window.game?.tutorial.end())
}

/** Stops the game and moves the bird. `x` and `z` are counted in tiles, `heading` in radians. */
const pose = (page: Page, x: number, z: number, heading: number) =>
  page.evaluate(
    ([x, z, heading]) => {
      const { game } = window
      if (!game) return
      game.loop.stop()
      const { tileSize } = game.store.worldConfig
      Object.assign(game.store.player.position, { x: x * tileSize, z: z * tileSize })
      game.store.player.rotation.y = heading
      game.store.currentGrid = { x: Math.floor(x), z: Math.floor(z) }
      return new Promise(requestAnimationFrame)
    },
    [x, z, heading],
  )

/** The small map turns with the bird, so that ahead is up, and has the place of the bird in its middle. */
async function turnsTheMap(page: Page): Promise<void> {
  const look = () =>
    page.evaluate(() => {
      const place = (selector: string) => document.querySelector(selector)?.getBoundingClientRect() ?? new DOMRect()
      const { x, y, width, height } = place('.minimap-container .window')
      const middle = { x: x + width / 2, y: y + height / 2 }
      const picture = document.elementsFromPoint(middle.x, middle.y).find(({ tagName }) => tagName === 'IMG')
      const { left, top, width: size } = picture?.getBoundingClientRect() ?? new DOMRect()
      const words = ['north', 'east', 'south', 'west'].sort((a, b) => place(`.${a} text`).y - place(`.${b} text`).y)
      const share = (length: number) => Number((length / size).toFixed(2))
      return {
        up: words[0],
        tile: picture?.parentElement?.getAttribute('style'),
        across: share(middle.x - left),
        down: share(middle.y - top),
      }
    })
  const tile = 'left: 330px; top: 220px;'
  await pose(page, 3.9, 2.2, Math.PI)
  await page.locator('.minimap-container .tile img').nth(8).waitFor()
  assert.deepEqual(await look(), { up: 'north', tile, across: 0.9, down: 0.2 })
  await pose(page, 3.1, 2.9, Math.PI / 2)
  assert.deepEqual(await look(), { up: 'east', tile, across: 0.9, down: 0.9 })
}

/** During a straight flight the page changes only the small map and its ring. */
async function changesOnlyTheMap(page: Page): Promise<void> {
  await standsStill(page, '.fill:not(.ghost)') // the coo of the tutorial still drains from the meter
  await page.evaluate(() => {
    if (window.game) window.game.view.streakVisible = false // the bird may have met pigeons
  })
  await page.locator('.streak').waitFor({ state: 'detached' })
  await page.evaluate(() => {
    const touched = new Set<string>()
    const note = (changes: MutationRecord[]) => {
      for (const { type, target } of changes) touched.add(`${type} ${(target as Element).className}`)
    }
    new MutationObserver(note).observe(document.body, {
      subtree: true,
      childList: true,
      characterData: true,
      attributes: true,
    })
    Object.assign(window, { touched })
  })
  for (const x of [3.2, 3.3, 3.4]) await pose(page, x, 2.5, 1)
  const touched = await page.evaluate(() => [...(window as unknown as { touched: Set<string> }).touched].sort())
  assert.deepEqual(touched, ['attributes layer', 'attributes ring'])
}

/** Waits until the style of an element has not changed for half a second. */
const standsStill = (page: Page, selector: string) =>
  page.waitForFunction(
    (selector) => {
      const style = document.querySelector(selector)?.getAttribute('style') ?? ''
      const seen = window as unknown as { resting?: { style: string; since: number } }
      if (seen.resting?.style !== style) seen.resting = { style, since: performance.now() }
      return performance.now() - seen.resting.since > 500
    },
    selector,
    { polling: 100 },
  )

/**
 * On a phone a tap on the small map pauses the game, once, though some browsers report a tap as a touch and a click.
 */
async function pausesByTap(page: Page): Promise<void> {
  const isPaused = () => page.evaluate(() => window.game?.store.isPaused)
  await page.locator('.minimap-container').tap()
  await page.waitForSelector('.big-map .primary')
  assert.equal(await isPaused(), true)
  assert.equal(await page.locator('.minimap-container').count(), 0, 'the small map is removed during a pause')
  await page.locator('.big-map .primary').tap()
  await page.waitForSelector('.big-map', { state: 'detached' })
  assert.equal(await isPaused(), false)
}
