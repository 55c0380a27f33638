import assert from 'node:assert/strict'
import type { Browser, Page } from 'playwright-core'
import type { MenuStage } from '@/menu/MenuStage'
import { countLeftovers, open, paintMenu } from '../tools'

declare global {
  interface Window {
    stage?: MenuStage
  }
}

const viewport = { width: 480, height: 270 }
/** Points in the title scene, as shares of the width and height of the window. */
const START: Place = [0.25, 0.4]
const CREDITS: Place = [0.85, 0.53]
const TITLE: Place = [0.24, 0.11]
const SKY: Place = [0.6, 0.05]

type Place = readonly [x: number, y: number]
const at = ([x, y]: Place) => [x * viewport.width, y * viewport.height] as const

const MENU = '/tests/browser/pages/startMenu.html'
/** Waits until a screen that has just opened accepts presses: at first they count for the screen before it. */
const settle = (page: Page) => page.waitForTimeout(350)

/**
 * The start menu is either the title scene, with boards to click, or a painting with buttons. The scene leaves nothing
 * in memory.
 */
export default async function (browser: Browser, address: string): Promise<void> {
  await isScene(browser, address + MENU)
  await isPainting(browser, address + MENU)
  await isNeverEmpty(browser, `${address}/title.html?bare`)
}

async function isScene(browser: Browser, url: string): Promise<void> {
  const page = await open(browser, url, { viewport, hasTouch: true })
  await page.waitForSelector('.scene-shown')
  await page.evaluate(() => window.endSplash())
  await page.waitForSelector('.revealed')
  assert.equal(await page.locator('.painting').count(), 0)
  await settle(page)

  const focus = page.locator(':focus')
  await page.keyboard.press('ArrowDown')
  assert.equal(await focus.innerText(), 'Single Player')
  await page.mouse.move(...at(SKY))
  await focus.waitFor({ state: 'detached' }) // moving the mouse takes the focus away
  const pointing = page.locator('.main-menu-container.pointing')
  await page.mouse.click(...at(TITLE)) // the title only coos
  assert.equal(await pointing.count(), 0)
  await page.mouse.move(...at(CREDITS))
  await pointing.waitFor()
  await page.keyboard.press('ArrowDown')
  await pointing.waitFor({ state: 'detached' }) // pressing a key takes over from the mouse
  await page.mouse.click(...at(CREDITS))
  await page.waitForSelector('.credits')
  await settle(page)
  await page.keyboard.press('Escape')
  await page.waitForSelector('.credits', { state: 'detached' })
  await settle(page)

  const context = await page
    .locator('.main-menu-container canvas')
    .evaluateHandle((canvas: HTMLCanvasElement) => canvas.getContext('webgl2'))
  await page.touchscreen.tap(...at(START))
  await page.waitForSelector('.start-menu', { state: 'detached' })
  // The context is released, since the game needs one of its own.
  assert.equal(await context.evaluate((context) => context?.isContextLost()), true)
  await page.close()
}

/**
 * The menu is a painting where the title scene cannot be drawn, or not in time, and stays one even if the scene could
 * be drawn later.
 */
async function isPainting(browser: Browser, url: string): Promise<void> {
  const withoutWebGL = (page: Page) =>
    page.addInitScript(() => {
      HTMLCanvasElement.prototype.getContext = () => null
    })
  const isLate = (page: Page) => page.route('**/14_4825_6157.glb', () => {})
  for (const [prepare, address] of [
    [withoutWebGL, url],
    [paintMenu, url],
    [isLate, url],
    [isLate, `${url}?return`],
  ] as const) {
    const page = await open(browser, address, { viewport }, prepare)
    // After a game, a slow machine may show the painting before the scene has begun to load.
    if (prepare === isLate && address === url) await page.waitForSelector('.main-menu-container', { state: 'attached' })
    await page.evaluate(() => window.endSplash())
    await page.waitForSelector('.revealed.painted')
    assert.equal(await page.locator('.main-menu-container').count(), 0)
    await page.click('text=Single Player')
    await page.waitForSelector('.start-menu', { state: 'detached' })
    await page.close()
  }
}

/** The title scene is never blank while its window is resized, and leaves nothing in memory when it is closed. */
async function isNeverEmpty(browser: Browser, address: string): Promise<void> {
  const page = await open(browser, address, { viewport: { width: 160, height: 90 } })
  await page.waitForFunction(() => window.stage)
  const colours = await page.evaluate(async () => {
    const { container, renderer } = window.stage as MenuStage
    const picture = new OffscreenCanvas(8, 8).getContext('2d') as OffscreenCanvasRenderingContext2D
    const seen: number[] = []
    // Called after the frame has been drawn, just before it is shown.
    const observer = new ResizeObserver(() => {
      picture.drawImage(renderer.domElement, 0, 0, 8, 8)
      seen.push(new Set(picture.getImageData(0, 0, 8, 8).data).size)
    })
    observer.observe(container)
    for (const width of [120, 130, 140, 150]) {
      container.style.width = `${width}px`
      await new Promise(requestAnimationFrame)
    }
    observer.disconnect()
    return seen
  })
  assert.ok(Math.min(...colours) > 10, `colours while it changes its size: ${colours}`)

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
