import assert from 'node:assert/strict'
import type { Browser, Page } from 'playwright-core'
import type { MenuStage } from '@/menu/MenuStage'
import { countLeftovers, open, skipSplash } from './game'

declare global {
  interface Window {
    stage?: MenuStage
  }
}

const viewport = { width: 480, height: 270 }
/** Where they are in the window. */
const START: Place = [0.25, 0.4]
const CREDITS: Place = [0.85, 0.53]
const TITLE: Place = [0.24, 0.11]
const SKY: Place = [0.6, 0.05]

type Place = readonly [x: number, y: number]
const at = ([x, y]: Place) => [x * viewport.width, y * viewport.height] as const

/** The start menu as a place: its buttons serve before it comes, and its boards from then on. It leaves nothing behind. */
export default async function (browser: Browser, address: string): Promise<void> {
  await isMenu(browser, address)
  await staysPainted(browser, address)
  await leavesNothing(browser, `${address}/title.html?bare`)
}

async function isMenu(browser: Browser, address: string): Promise<void> {
  const page = await open(browser, 'about:blank', { viewport, hasTouch: true })
  let bringCity = () => {}
  const wait = new Promise<void>((resolve) => {
    bringCity = resolve
  })
  await page.route('**/14_4825_6157.glb', (route) => wait.then(() => route.continue()))
  await page.goto(`${address}/?mobile=0`)
  await skipSplash(page)
  await page.click('text=Credits')
  await closeCredits(page)
  bringCity()
  await page.waitForSelector('.start-menu.scene-shown')

  const focus = page.locator(':focus')
  await page.keyboard.press('ArrowDown')
  assert.equal(await focus.innerText(), 'Single Player')
  await page.mouse.move(...at(SKY))
  await focus.waitFor({ state: 'detached' }) // whoever moves the mouse takes over
  const pointing = page.locator('.main-menu-container.pointing')
  await page.mouse.click(...at(TITLE)) // it only coos
  assert.equal(await pointing.count(), 0)
  await page.mouse.move(...at(CREDITS))
  await pointing.waitFor()
  await page.mouse.click(...at(CREDITS))
  await closeCredits(page)

  const context = await page
    .locator('.main-menu-container canvas')
    .evaluateHandle((canvas: HTMLCanvasElement) => canvas.getContext('webgl2'))
  await page.touchscreen.tap(...at(START))
  await page.waitForSelector('.start-menu', { state: 'detached' })
  assert.equal(await context.evaluate((context) => context?.isContextLost()), true) // the game gets its own
  await page.close()
}

async function closeCredits(page: Page): Promise<void> {
  await page.waitForSelector('.credits')
  await page.waitForTimeout(350) // until then a press is meant for the screen before
  await page.keyboard.press('Escape')
  await page.waitForSelector('.credits', { state: 'detached' })
  await page.waitForTimeout(350)
}

/** Without WebGL, and without the city. */
async function staysPainted(browser: Browser, address: string): Promise<void> {
  for (const fail of [
    (page: Page) => page.route('**/14_4825_6157.glb', (route) => route.abort()),
    (page: Page) =>
      page.addInitScript(() => {
        HTMLCanvasElement.prototype.getContext = () => null
      }),
  ]) {
    const page = await open(browser, 'about:blank', { viewport })
    const told = page.waitForEvent('console', (message) => message.text().includes('there will be no title scene'))
    await fail(page)
    await page.goto(address)
    await told
    await skipSplash(page)
    assert.equal(await page.locator('.main-menu-container').count(), 0)
    await page.click('text=Single Player')
    await page.waitForSelector('.start-menu.leaving')
    await page.close()
  }
}

async function leavesNothing(browser: Browser, address: string): Promise<void> {
  const page = await open(browser, address, { viewport: { width: 160, height: 90 } })
  await page.waitForFunction(() => window.stage)
  const calls = await page.evaluate(async () => {
    const { info } = (window.stage as MenuStage).renderer
    info.autoReset = false
    await new Promise(requestAnimationFrame)
    info.reset()
    await new Promise(requestAnimationFrame)
    return info.render.calls
  })
  assert.ok(calls > 20 && calls < 150, `${calls} draw calls`)

  const visit = () =>
    page.evaluate(async () => {
      const stage = window.stage as MenuStage
      stage.dispose()
      const { geometries, textures } = stage.renderer.info.memory
      const Stage = stage.constructor as typeof MenuStage
      window.stage = new Stage(stage.container, false)
      await window.stage.build([{ name: 'start', text: 'Start', isActive: true, board: {} }])
      return { geometries, textures }
    })
  await visit()
  const before = await countLeftovers(page)
  for (let round = 0; round < 3; round++) assert.deepEqual(await visit(), { geometries: 0, textures: 0 })
  const after = await countLeftovers(page)
  assert.ok(after.listeners <= before.listeners)
  assert.ok(after.nodes <= before.nodes)
  assert.ok(after.heap < before.heap + 5, `${before.heap} MB became ${after.heap}`)
}
