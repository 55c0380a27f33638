/*
 * Opens the map of one paused game and goes through the same round with each input device: set a
 * pin, check where its tip is, remove it or close the map. The order matters, because the steps
 * share the page. `byMouse` and `byKeys` close the map behind them, whereas `byFingers` leaves it
 * open without a pin, and `byPad` starts from there. Positions are window pixels, measured from
 * the middle of the map's surface.
 */
import assert from 'node:assert/strict'
import type { Browser, Page } from 'playwright-core'
import { GAMEPAD_BUTTONS } from '@/input/gamepad/gamepadNames'
import { open, play } from '../tools'
import { clickByPad, plugInPad, pressPad } from './menus'

/** On the map of a paused game, mouse, keyboard, fingers and gamepad can each set a pin and remove it. */
export default async function (browser: Browser, address: string): Promise<void> {
  const options = { viewport: { width: 900, height: 600 }, hasTouch: true }
  // `plugInPad` adds an init script, which takes effect when a page loads, so it is handed over at
  // opening.
  const page = await open(browser, `${address}/?seed=7`, options, plugInPad)
  await play(page)
  await page.evaluate(() => window.game?.loop.stop()) // the map needs no running game
  await byMouse(page)
  await byKeys(page)
  await byFingers(page)
  await byPad(page)
  await savesAndReplaysTutorial(page)
}

const surface = '.big-map .surface'

async function openMap(page: Page): Promise<void> {
  await page.evaluate(() => window.game?.pause.pause())
  // Positions measured while the sheet is still moving would be wrong. If there is no sheet yet,
  // `undefined` is not 0 and the wait goes on.
  await page.waitForFunction(() => document.querySelector('.sheet')?.getAnimations().length === 0)
}
const isClosed = (page: Page) => page.waitForSelector('.big-map', { state: 'detached' })

async function middleOf(page: Page, selector = surface) {
  const { x, y, width, height } = (await page.locator(selector).boundingBox()) ?? assert.fail(selector)
  return { x: x + width / 2, y: y + height / 2 }
}

/** Waits until the tip of the pin is at this point of the window. */
async function isPinnedAt(page: Page, x: number, y: number) {
  await page.waitForSelector('.map-pin')
  await page.waitForFunction(
    ([x, y]) => {
      const { left, right, bottom } = document.querySelector('.map-pin')?.getBoundingClientRect() ?? new DOMRect()
      // The tip is the middle of the lower edge: a pin from 440 to 460 with its bottom at 300
      // points to (450, 300). Less than 3 pixels off is accepted.
      return Math.hypot((left + right) / 2 - x, bottom - y) < 3
    },
    [x, y],
  )
}
const hasNoPin = (page: Page) => page.waitForSelector('.map-pin', { state: 'detached' })

async function byMouse(page: Page): Promise<void> {
  await openMap(page)
  const { x, y } = await middleOf(page)
  await page.mouse.move(x, y)
  for (let turn = 0; turn < 5; turn++) await page.mouse.wheel(0, -100)
  await page.mouse.down()
  await page.mouse.move(x + 60, y + 30, { steps: 3 })
  await page.mouse.up()
  // The button went down and up 60 pixels apart, which must count as a drag and not as a click.
  assert.equal(await page.locator('.map-pin').count(), 0, 'dragging the map sets no pin')
  await losesMouseButton(page, { x, y })
  await page.mouse.click(x, y)
  await isPinnedAt(page, x, y)
  // The pin stands above its tip, so 15 pixels higher the click hits the pin itself and removes
  // it.
  await page.mouse.click(x, y - 15)
  await hasNoPin(page)
  await page.mouse.click(3, 3) // beside the map
  await isClosed(page)
}

/** Releases the mouse button where the page does not notice it: the map stops following the mouse. */
async function losesMouseButton(page: Page, { x, y }: { x: number; y: number }): Promise<void> {
  const place = () => page.locator('.big-map .layer').getAttribute('style')
  await page.mouse.down()
  const before = await place()
  // A move with `buttons: 0` tells the page that no button is held any more, although it never saw
  // the release.
  await page.evaluate(
    ([clientX, clientY]) =>
      dispatchEvent(new PointerEvent('pointermove', { pointerId: 1, buttons: 0, clientX, clientY })),
    [x + 90, y + 90],
  )
  assert.equal(await place(), before)
  // For Playwright the button is still down, and the next click needs it released.
  await page.mouse.up()
}

async function byKeys(page: Page): Promise<void> {
  await openMap(page)
  const { x, y } = await middleOf(page)
  await page.keyboard.press('+')
  await page.keyboard.press('Enter')
  await isPinnedAt(page, x, y)
  await page.keyboard.press('ArrowRight')
  // The arrow moves the view 80 pixels to the right, so the pin shifts left by as much.
  // `ArrowLeft` brings it back to the middle, where Enter finds it and removes it.
  await isPinnedAt(page, x - 80, y)
  await page.keyboard.press('ArrowLeft')
  await page.keyboard.press('Enter')
  await hasNoPin(page)

  const autopilot = page.getByRole('button', { name: 'Autoplay', pressed: true })
  // The key switches the autopilot on, then off again, while the map stays open.
  await page.keyboard.press('p')
  await autopilot.waitFor()
  await page.keyboard.press('p')
  await autopilot.waitFor({ state: 'detached' })
  await page.keyboard.press('Escape')
  await isClosed(page)
}

async function byFingers(page: Page): Promise<void> {
  await openMap(page)
  const { x, y } = await middleOf(page)
  const zoom = () =>
    page.evaluate(() => document.querySelector<HTMLElement>('.layer')?.style.getPropertyValue('--zoom'))
  const before = Number(await zoom())
  const hand = await page.context().newCDPSession(page)
  // Each number is one finger, that many pixels to the side of the middle. Without numbers all
  // fingers are lifted.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...reach: number[]) =>
    hand.send('Input.dispatchTouchEvent', { type, touchPoints: reach.map((dx, id) => ({ x: x + dx, y, id })) })
  // The fingers start 80 pixels apart and end 160 apart, both times around the same middle, so the
  // zoom must grow by 160 / 80 = 2.
  await touch('touchStart', -40, 40)
  await touch('touchMove', -60, 60)
  await touch('touchMove', -80, 80)
  await touch('touchEnd')
  await page.waitForFunction(() => document.querySelector<HTMLElement>('.layer')?.style.getPropertyValue('--zoom'))
  assert.ok(Math.abs(Number(await zoom()) / before - 2) < 0.01, 'fingers twice as far apart double the zoom')
  await page.waitForTimeout(300) // the browser ignores a tap right after a quick pinch
  await page.touchscreen.tap(x, y)
  await isPinnedAt(page, x, y)
  await page.touchscreen.tap(x, y - 15)
  await hasNoPin(page)
}

async function byPad(page: Page): Promise<void> {
  await clickByPad(page, surface)
  // `clickByPad` stops within 4 pixels of its goal, so the pin is compared with the cursor and not
  // with the middle of the map.
  const { x, y } = await middleOf(page, '.cursor')
  await isPinnedAt(page, x, y)
  await pressPad(page, GAMEPAD_BUTTONS.B)
  await isClosed(page)
}

async function savesAndReplaysTutorial(page: Page): Promise<void> {
  await openMap(page)
  await page.getByRole('button', { name: 'Save Game' }).click()
  await page.getByRole('button', { name: 'Saved!' }).waitFor()
  await page.getByRole('button', { name: 'Replay Tutorial' }).click()
  await isClosed(page)
  // The map has to be closed first, and the view must then be set to show the tutorial again.
  assert.equal(await page.evaluate(() => window.game?.view.showTutorial), true)
}
