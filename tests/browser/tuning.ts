import assert from 'node:assert/strict'
import type { Browser, Page } from 'playwright-core'
import type { DebugConsole } from '@/tools/tuning/DebugConsole'
import type { SteeringTuner } from '@/tools/tuning/SteeringTuner'
import { CITY, flyUnseen, leave, open } from '../tools'

declare global {
  interface Window {
    debugConsole: DebugConsole
    steeringTuner: SteeringTuner
    debugNextHitIsSoulmate: boolean
    /**
     * Takes a picture of the stopped game and keeps it as `name`. Returns its mean difference from the picture `other`,
     * where 255 is the difference between black and white.
     */
    takePicture(name: string, other?: string): number
  }
}

/**
 * Developers can tune a running game, save the settings and load them again. The build for players has no such panels.
 */
export default async function (browser: Browser, address: string, built: string): Promise<void> {
  await isNotInBuild(built)
  const page = await open(browser, `${address}${CITY}&tune`, { viewport: { width: 700, height: 400 } })
  const messages: string[] = []
  page.on('dialog', (dialog) => {
    messages.push(dialog.message())
    void dialog.accept()
  })
  await flyUnseen(page)
  await page.waitForFunction(() => window.debugConsole)
  await stopGame(page)
  await hideSun(page)
  await movesAll(page)
  await followsTheMouse(page)
  await opensUnseen(page)
  await keepsDocuments(page, messages)
  await findsSoulmate(page)
  await leave(page)
  assert.equal(await page.locator('.lil-gui').count(), 0)
}

/** No script of the built page mentions the tuning panels. */
async function isNotInBuild(built: string): Promise<void> {
  const seen = new Set(['index.html'])
  for (const path of seen) {
    const text = await (await fetch(`${built}/${path}`)).text()
    assert.doesNotMatch(text, /Debug Console|Steering Tuner|open tools/, path)
    for (const [, name] of text.matchAll(/([\w-]+\.js)\b/g)) seen.add(`assets/${name}`)
  }
  assert.ok(seen.size > 5, [...seen].join())
}

/**
 * Every control shows a value of the game, and can be moved from one end to the other and back. Only two have no value
 * in the game.
 */
async function movesAll(page: Page): Promise<void> {
  const { moved, empty, stuck } = await page.evaluate(() => {
    const { debugConsole, steeringTuner } = window
    const controls = [debugConsole, steeringTuner].flatMap(({ gui }) => gui.controllersRecursive())
    const result = { moved: 0, empty: [] as string[], stuck: [] as string[] }
    for (const control of controls) {
      const first = control.getValue()
      if (first === '–') result.empty.push(control._name)
      if (control._disabled || typeof first === 'function') continue
      const { _min, _max } = control as { _min?: number; _max?: number }
      const others = typeof first === 'boolean' ? [!first] : _min === undefined ? [] : [_min, _max]
      for (const value of [...others, first]) {
        control.setValue(value)
        const now = control.getValue()
        if (now !== value && !(Math.abs(now - Number(value)) < 1e-6)) result.stuck.push(`${control._name}: ${now}`)
      }
      result.moved++
    }
    return result
  })
  assert.ok(moved > 500, `${moved} controls`)
  assert.deepEqual(empty, ['Update Interval', 'HTML Texts'])
  assert.deepEqual(stuck, [])
}

/** A dragged slider changes the game at once, and neither steers the bird nor makes it coo. */
async function followsTheMouse(page: Page): Promise<void> {
  const search = page.getByPlaceholder('Search settings')
  await search.pressSequentially('density`')
  await search.press('Backspace')
  const slider = page.locator('.lil-root:has([type=search]) .lil-slider:visible')
  assert.equal(await slider.count(), 1)
  const box = await slider.boundingBox()
  assert.ok(box)
  await page.mouse.move(box.x + 5, box.y + 5)
  await page.mouse.down()
  await page.mouse.move(box.x + 0.8 * box.width, box.y + 5, { steps: 4 })
  await page.mouse.up()
  const { density, isCaught, isCooing } = await page.evaluate(() => ({
    density: window.game?.world?.fogManager.getFogDensity() ?? 0,
    isCaught: document.pointerLockElement !== null,
    isCooing: window.game?.world?.cooEffectManager.cooEffect.isAnimating,
  }))
  assert.ok(density > 0.004, `a density of ${density}`)
  assert.equal(isCaught || isCooing, false)
  await search.press('Escape')
  assert.ok((await slider.count()) > 50)
}

const stopGame = (page: Page) =>
  page.evaluate(() => {
    const { loop, world } = window.game ?? {}
    const pictures: Record<string, Uint8Array> = {}
    loop?.stop()
    window.takePicture = (name, other = name) => {
      if (!world) return Number.NaN
      const { postProcessingManager, playerManager, renderer } = world
      postProcessingManager.filmGrainIntensity = 0
      const { cameraController } = playerManager
      // Stops the camera's slow drift, and its way up and down with the bird.
      if (cameraController) cameraController._idleTime = cameraController._smoothAltitudeFollow = 0
      cameraController?.snapToTarget()
      postProcessingManager.render()
      const gl = renderer.getContext()
      const { drawingBufferWidth: width, drawingBufferHeight: height } = gl
      const pixels = new Uint8Array(4 * width * height)
      gl.readPixels(0, 0, width, height, gl.RGBA, gl.UNSIGNED_BYTE, pixels)
      pictures[name] = pixels
      return pixels.reduce((sum, value, i) => sum + Math.abs(value - pictures[other][i]), 0) / pixels.length
    }
  })

/** Makes the sun's glow black. It goes on moving slowly, even in a stopped game. */
const hideSun = (page: Page) =>
  page.addScriptTag({
    type: 'module',
    content: `import { cityManager } from '/src/core/CityManager.ts'
      Object.assign(cityManager.getPostProcessingConfig().sunRaysWarmth, { r: 0, g: 0, b: 0 })`,
  })

const takePicture = (page: Page, name: string, other?: string) =>
  page.evaluate(([name, other]) => window.takePicture(name, other), [name, other] as const)

async function opensUnseen(page: Page): Promise<void> {
  await takePicture(page, 'before')
  const content = "import { openTuning } from '/src/tools/tuning/openTuning.ts'; openTuning(window.game)"
  await page.addScriptTag({ type: 'module', content })
  await page.waitForFunction(() => document.querySelectorAll('.lil-root').length === 4)
  const change = await takePicture(page, 'after', 'before')
  assert.ok(change < 1, `opening it changes the picture by ${change}`)
}

async function keepsDocuments(page: Page, messages: string[]): Promise<void> {
  await takePicture(page, 'plain')
  await page.evaluate(() => {
    const { settings } = window.debugConsole
    Object.assign(settings.shaders.building, { baseColor: '#3060a0', roofMix: 0.2 })
    Object.assign(settings.shaders.road, { baseColor: '#a03020' })
    Object.assign(settings.camera, { distance: 110 })
  })
  const change = await takePicture(page, 'tuned', 'plain')
  assert.ok(change > 2, `tuning changes the picture by ${change} only`)

  const press = (label: string) =>
    page.evaluate((label) => {
      const rows = window.debugConsole.gui.controllersRecursive()
      rows.find(({ _name }) => _name === label)?.$disable.dispatchEvent(new MouseEvent('click'))
    }, label)
  const download = page.waitForEvent('download')
  await press('Download Settings as JSON')
  const file = await (await download).path()
  await press('Reset to Session Start')
  const back = await takePicture(page, 'reset', 'plain')
  assert.ok(back < 1, `a reset leaves a difference of ${back}`)

  const chooser = page.waitForEvent('filechooser')
  await press('Load Settings from File')
  messages.length = 0
  await (await chooser).setFiles(file)
  await page.waitForEvent('dialog')
  const again = await takePicture(page, 'loaded', 'tuned')
  assert.ok(again < 1, `what was saved and loaded differs by ${again}`)
  assert.deepEqual(messages, ['Settings imported successfully!'])

  const refusal = await page.evaluate(() => {
    const settings = { camera: { fov: 90 }, pigeon: { rotationY: '90' } }
    try {
      window.debugConsole.applyImportedSettings({ settings })
    } catch (error) {
      return `${error} ${window.debugConsole.settings.camera.fov}`
    }
  })
  assert.match(refusal ?? '', /pigeon\.rotationY is "90" 40$/)
}

async function findsSoulmate(page: Page): Promise<void> {
  await page.evaluate(() => {
    const { pigeonManager, allActivePigeons } = window.game?.world ?? {}
    const pigeon = allActivePigeons?.find(({ userData }) => !userData.isHit && !userData.isSoulmate)
    window.debugNextHitIsSoulmate = true
    if (pigeon) pigeonManager?.handlePigeonHit(pigeon, pigeon.userData.gridKey)
  })
  await page.waitForSelector('.ending')
  assert.equal(await page.evaluate(() => window.debugNextHitIsSoulmate), false)
}
