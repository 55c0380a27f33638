/*
 * Plays one continuous flight on a single page, so each step starts from the state that the step
 * before it left behind. The steps act through the keyboard or directly on `window.game`, then
 * poll the game until the effect shows. Their order matters: the ending must be closed and the
 * pause lifted before the last step, which needs a running clock to show that time passes while
 * nothing is drawn.
 */
import assert from 'node:assert/strict'
import type { Browser, Page } from 'playwright-core'
import { CITY, drawCity, meetSoulmate, open, play } from '../tools'

/** In one flight the bird coos, finds its soulmate, flies on and pauses, and the browser loses its graphics context. */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await open(browser, address + CITY)
  await play(page)
  await drawCity(page, false)
  await coos(page)
  await drawCity(page, true)
  await findsSoulmate(page)
  await pauses(page)
  await losesContext(page)
}

const isPaused = (page: Page) => page.evaluate(() => window.game?.store.isPaused)

async function coos(page: Page): Promise<void> {
  await page.evaluate(() => {
    const { pickupManager, playerManager } = window.game?.world ?? {}
    const bird = playerManager?.playerObject
    if (bird) pickupManager?.startLandmarkSuck(bird.position, 1000)
  })
  await page.waitForFunction(() => (window.game?.view.cooRadius ?? 0) > 1.1)
  await page.keyboard.press('Space')
  await page.waitForFunction(() => window.game?.world?.cooEffectManager?.cooEffect.isAnimating)
  // The wait for the start comes first, since an effect that has not begun would also pass as
  // finished. Comparing with `false` keeps a missing world, which gives `undefined`, from passing.
  await page.waitForFunction(() => window.game?.world?.cooEffectManager?.cooEffect.isAnimating === false)
}

/** The ending shows a photo with the sky above the city, and the player can fly on. */
async function findsSoulmate(page: Page): Promise<void> {
  await meetSoulmate(page)
  const photo = page.locator('.polaroid img')
  await photo.waitFor()
  const [sky, city] = await photo.evaluate(async (image: HTMLImageElement) => {
    await image.decode()
    const { naturalWidth: width, naturalHeight: height } = image
    const canvas = new OffscreenCanvas(width, height).getContext('2d')
    canvas?.drawImage(image, 0, 0)
    /** Share of the colour values that differ from those of the pixel to their left. */
    const detail = (top: number) => {
      const pixels = canvas?.getImageData(0, top, width, height / 4).data ?? new Uint8ClampedArray()
      // Four bytes make a pixel, so `i - 4` is the same channel one pixel to the left. For the
      // pixels (10, 20, 30, 255) and (10, 25, 30, 255) one value of eight differs, which gives
      // 0.125. Without a canvas context the result is NaN, and the comparison below fails.
      return pixels.filter((value, i) => i >= 4 && value !== pixels[i - 4]).length / pixels.length
    }
    return [detail(0), detail(0.75 * height)]
  })
  // Fog can be as bright as the sky, but buildings and parks show through it.
  assert.ok(city > sky, `the sky has a detail of ${sky}, the city ${city}`)
  // The selector includes `:focus`, so this waits until the button has the focus by itself.
  await page.press('.ending .primary:focus', 'Enter')
  await page.waitForSelector('.ending', { state: 'detached' })
  assert.equal(await page.evaluate(() => window.game?.view.isAutoplayEnabled), false)
}

async function pauses(page: Page): Promise<void> {
  await page.keyboard.press('Escape')
  assert.equal(await isPaused(page), true)
  const elapsed = () => page.evaluate(() => window.game?.clock.elapsedTime)
  // Read only once the pause is confirmed, because the clock must then stand at exactly this value
  // for 600 ms.
  const before = await elapsed()
  await page.waitForTimeout(600)
  assert.equal(await elapsed(), before)
  await page.keyboard.press('Escape')
  assert.equal(await isPaused(page), false)
  await page.waitForFunction((time = 0) => (window.game?.clock.elapsedTime ?? 0) > time, before)
}

async function losesContext(page: Page): Promise<void> {
  const frames = () => page.evaluate(() => window.game?.world?.renderer.info.render.frame ?? 0)
  await page.evaluate(() => {
    const lost = window.game?.world?.renderer.getContext().getExtension('WEBGL_lose_context')
    // The extension object is kept on the window because a lost context returns null for
    // `getExtension`, and `restoreContext` is needed later.
    Object.assign(window, { lost })
    lost?.loseContext()
  })
  await page.waitForFunction(() => window.game?.loop.contextLost)
  const drawn = await frames()
  const time = await page.evaluate(() => window.game?.clock.elapsedTime ?? 0)
  // The clock must run on during the loss while the frame count stays put.
  await page.waitForFunction((before) => (window.game?.clock.elapsedTime ?? 0) > before, time)
  assert.equal(await frames(), drawn)
  await page.evaluate(() => (window as unknown as { lost: WEBGL_lose_context }).lost.restoreContext())
  // The renderer counts its frames from 0 after the context is restored.
  await page.waitForFunction((before) => {
    const frame = window.game?.world?.renderer.info.render.frame ?? 0
    // If 500 frames were drawn before, a count still at 500 means nothing new was drawn, and 0
    // means no frame since the restart.
    return frame > 0 && frame !== before
  }, drawn)
  const isBlack = await page.evaluate(() => {
    const { renderer, scene, camera } = window.game?.world ?? {}
    if (!renderer || !scene || !camera) return true
    // Rendering and reading happen in one task, since the browser may clear the drawing buffer
    // once it has shown it.
    renderer.render(scene, camera)
    const gl = renderer.getContext()
    const pixels = new Uint8Array(4 * gl.drawingBufferWidth * gl.drawingBufferHeight)
    gl.readPixels(0, 0, gl.drawingBufferWidth, gl.drawingBufferHeight, gl.RGBA, gl.UNSIGNED_BYTE, pixels)
    // Counts distinct byte values over all channels. A plain black picture has at most two, 0 and
    // 255, whereas a drawn city must reach 20.
    return new Set(pixels).size < 20
  })
  assert.equal(isBlack, false, 'the city is drawn again')
}
