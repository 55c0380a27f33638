import assert from 'node:assert/strict'
import type { Browser, Page } from 'playwright-core'
import type { GameContext } from '@/game/context'
import { open, play, pretendStrongPhone } from '../tools'

declare const contextLoss: WEBGL_lose_context

/** What a player or the browser of a phone can do that stops or changes the drawing. */
const steps = {
  blur: (page: Page) => page.evaluate(() => dispatchEvent(new Event('blur'))),
  focus: (page: Page) => page.evaluate(() => dispatchEvent(new Event('focus'))),
  hide: (page: Page) => setHidden(page, true),
  show: (page: Page) => setHidden(page, false),
  pause: (page: Page) => page.evaluate(() => window.game?.pause.pause()),
  resume: (page: Page) => page.evaluate(() => window.game?.pause.resume()),
  settings: (page: Page) => page.evaluate(() => window.game?.graphics.apply()),
  lose: (page: Page) => page.evaluate(() => contextLoss.loseContext()),
  restore: (page: Page) => page.evaluate(() => contextLoss.restoreContext()),
  async turn(page: Page) {
    const { width, height } = page.viewportSize() ?? { width: 0, height: 0 }
    await page.setViewportSize({ width: height, height: width })
  },
}

/** Steps that are taken one after the other, before the picture is checked. */
const sequences = [
  'blur focus',
  'pause settings hide show resume',
  'hide pause turn resume show',
  'pause lose restore turn resume',
  'blur lose focus pause restore resume',
  'lose hide restore show',
]

/**
 * After each interruption in `sequences` a phone draws the whole picture again: in full size, with the city and the
 * shadows of its buildings.
 */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await open(browser, `${address}/?mobile=1&seed=7`, {}, pretendStrongPhone)
  await play(page)
  await page.evaluate(() => {
    const contextLoss = window.game?.world?.renderer.getContext().getExtension('WEBGL_lose_context')
    Object.assign(window, { contextLoss })
  })
  await isWhole(page, 'at the start')
  for (const sequence of sequences) {
    let isPaused = false
    for (const step of sequence.split(' ') as (keyof typeof steps)[]) {
      await steps[step](page)
      await page.waitForTimeout(100)
      if (step === 'pause' || step === 'resume') isPaused = step === 'pause'
      const width = await page.evaluate(() => window.game?.world?.renderer.domElement.width)
      if (isPaused) assert.equal(width, 8, `${sequence}: the canvas of a paused game after "${step}"`)
    }
    await isWhole(page, sequence)
  }
}

function setHidden(page: Page, isHidden: boolean): Promise<unknown> {
  return page.evaluate((hidden) => {
    Object.defineProperty(document, 'hidden', { value: hidden, configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
  }, isHidden)
}

async function isWhole(page: Page, sequence: string): Promise<void> {
  const look = () => page.evaluate(lookAtPicture)
  const whole = { isDrawn: true, isAsLargeAsWindow: true, hasShadows: true }
  let found = await look()
  for (let tries = 0; tries < 40 && JSON.stringify(found) !== JSON.stringify(whole); tries++) {
    await page.waitForTimeout(250)
    found = await look()
  }
  assert.deepEqual(found, whole, sequence)
}

function lookAtPicture() {
  const { world, loop } = window.game as GameContext
  if (!world) return null
  const { renderer, camera, buildingShadowMap } = world
  const { width, height } = renderer.domElement
  const { rtA } = buildingShadowMap
  const shadows = new Uint8Array(4 * rtA.width * rtA.height)
  renderer.readRenderTargetPixels(rtA, 0, 0, rtA.width, rtA.height, shadows)
  return {
    isDrawn: !loop.contextLost,
    isAsLargeAsWindow: width === innerWidth && height === innerHeight && camera.aspect === innerWidth / innerHeight,
    hasShadows: shadows.filter((_, i) => i % 4 === 0).some((white) => white > 200),
  }
}
