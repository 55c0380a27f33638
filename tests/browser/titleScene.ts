import assert from 'node:assert/strict'
import type { Browser, Page } from 'playwright-core'
import { GAMEPAD_BUTTONS } from '@/input/gamepad/gamepadNames'
import type { MenuStage } from '@/menu/MenuStage'
import { countLeftovers } from './game'
import { plugInPad, pressPad } from './menus'

declare global {
  interface Window {
    stage?: MenuStage
    /** For each WebGL context of the page, how many others were alive when it came. */
    rivals: number[]
  }
}

const viewport = { width: 480, height: 270 }
/** Of the window: where the board "Single Player" hangs, the title's first line, and nothing. */
const BOARD = [0.25, 0.4] as const
const TITLE = [0.24, 0.11] as const
const SKY = [0.6, 0.05] as const

/** The start menu as a place: whoever comes by any device gets into a game, and the scene leaves nothing behind. */
export default async function (browser: Browser, address: string): Promise<void> {
  await comesAfterButtons(browser, address)
  await startsByMouse(browser, address)
  await startsByOneTap(browser, address)
  await startsByPad(browser, address)
  await staysPainted(browser, address)
  await leavesNothing(browser, `${address}/title.html?bare`)
}

async function open(browser: Browser, address: string, options = {}): Promise<Page> {
  const page = await browser.newPage({ viewport, ...options })
  page.setDefaultTimeout(120_000) // the machine may be busy, and draws in software
  page.on('pageerror', (error) => console.error(error))
  await page.addInitScript(() => {
    const contexts: WebGLRenderingContext[] = []
    const { getContext } = HTMLCanvasElement.prototype
    window.rivals = []
    HTMLCanvasElement.prototype.getContext = function (this: HTMLCanvasElement, ...args: unknown[]) {
      const context = Reflect.apply(getContext, this, args)
      if (String(args[0]).startsWith('webgl') && context && !contexts.includes(context)) {
        window.rivals.push(contexts.filter((other) => !other.isContextLost()).length)
        contexts.push(context)
      }
      return context
    } as typeof getContext
  })
  await page.goto(address)
  return page
}

const at = ([x, y]: readonly [number, number]) => [x * viewport.width, y * viewport.height] as const
const isLeaving = (page: Page) => page.waitForSelector('.start-menu.leaving')

/** Enters the menu as soon as the splash lets go. */
async function reveal(page: Page): Promise<void> {
  await page.waitForSelector('.splash-screen')
  await page.keyboard.press('Enter')
  await page.waitForSelector('.start-menu.revealed')
}

async function showScene(page: Page): Promise<void> {
  await reveal(page)
  await page.waitForSelector('.start-menu.scene-shown')
  await page.waitForTimeout(350) // until then a press is meant for the screen before
}

/** The buttons serve while the city is on its way, and go on serving those who can't see them. */
async function comesAfterButtons(browser: Browser, address: string): Promise<void> {
  const page = await browser.newPage({ viewport })
  let arrive = () => {}
  const slow = new Promise<void>((resolve) => {
    arrive = resolve
  })
  await page.route('**/14_4825_6157.glb', (route) => slow.then(() => route.continue()))
  await page.goto(address)
  await reveal(page)
  await page.click('text=Credits')
  await page.waitForSelector('.credits')
  await page.keyboard.press('Escape')
  arrive()
  await page.waitForSelector('.start-menu.scene-shown')
  await page.waitForTimeout(600)
  await page.keyboard.press('ArrowDown')
  assert.equal(await page.locator(':focus').innerText(), 'Single Player')
  assert.equal(await page.locator('.front').evaluate((front) => getComputedStyle(front).opacity), '0')
  await page.keyboard.press('Enter')
  await isLeaving(page)
  await page.close()
}

/** The scene's context is given up before the game opens its own. */
async function startsByMouse(browser: Browser, address: string): Promise<void> {
  const page = await open(browser, address)
  await showScene(page)
  const isPointing = () => page.locator('.main-menu-container.pointing').count()
  await page.keyboard.press('ArrowDown')
  await page.mouse.move(...at(SKY))
  assert.equal(await page.locator(':focus').count(), 0, 'whoever moves the mouse takes over')
  await page.mouse.move(...at(TITLE))
  assert.equal(await isPointing(), 0)
  await page.mouse.click(...at(TITLE))
  await page.mouse.move(...at(BOARD))
  assert.equal(await isPointing(), 1)
  assert.equal(await page.locator('.leaving').count(), 0, 'the title only coos')
  await page.evaluate(() => {
    window.rivals = []
  })
  await page.mouse.click(...at(BOARD))
  await isLeaving(page)
  await page.waitForFunction(() => window.rivals.length > 0)
  assert.equal(await page.evaluate(() => window.rivals[0]), 0)
  await page.close()
}

async function startsByOneTap(browser: Browser, address: string): Promise<void> {
  const page = await open(browser, `${address}/?mobile=0`, { hasTouch: true })
  await showScene(page)
  await page.touchscreen.tap(...at(BOARD))
  await isLeaving(page)
  await page.close()
}

async function startsByPad(browser: Browser, address: string): Promise<void> {
  const page = await browser.newPage({ viewport })
  await plugInPad(page)
  await page.goto(address)
  await showScene(page)
  await pressPad(page, GAMEPAD_BUTTONS.DPAD_DOWN)
  await pressPad(page, GAMEPAD_BUTTONS.A)
  await isLeaving(page)
  await page.close()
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
    const page = await browser.newPage({ viewport })
    const told = page.waitForEvent('console', (message) => message.text().includes('there will be no title scene'))
    await fail(page)
    await page.goto(address)
    await told
    await reveal(page)
    assert.equal(await page.locator('.main-menu-container').count(), 0)
    await page.click('text=Single Player')
    await isLeaving(page)
    await page.close()
  }
}

async function leavesNothing(browser: Browser, address: string): Promise<void> {
  const page = await browser.newPage({ viewport })
  await page.goto(address)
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
  assert.equal(after.listeners, before.listeners)
  assert.equal(after.nodes, before.nodes)
  assert.ok(after.heap < before.heap + 5, `${before.heap} MB became ${after.heap}`)
}
