/*
 * Walks through the settings as a player would, first in the main menu and then in a paused game.
 * In the menu, `walk` moves the focus row by row and collects the values by name, so that the
 * values after a reload can be compared with those set before, and a gamepad can take the same
 * path as the keyboard. In the game, each entry of `EFFECTS` is changed and its condition is
 * evaluated inside the page, before the change, after it and after the reset. The remapping and
 * language checks run between these changes and the reset, and need the settings to be open.
 */
import assert from 'node:assert/strict'
import type { Browser, Page } from 'playwright-core'
import type { GameContext } from '@/game/context'
import { GAMEPAD_BUTTONS } from '@/input/gamepad/gamepadNames'
import { CITY, drawCity, open, paintMenu, play, skipSplash } from '../tools'
import { plugInPad, pressPad } from './menus'

const { A, DPAD_DOWN, DPAD_RIGHT } = GAMEPAD_BUTTONS

/** A way to move through the settings. Each call is one press. */
interface Device {
  down(): Promise<unknown>
  right(): Promise<unknown>
  press(): Promise<unknown>
}

/**
 * Every setting can be reached and changed with the keyboard alone and with a gamepad alone, and is kept after a
 * reload.
 */
export default async function (browser: Browser, address: string, built: string): Promise<void> {
  // `newPage` gives each page a context with its own storage. This page is therefore used again
  // for the second walk, which has to find the values of the first.
  const page = await browser.newPage({ viewport: { width: 1000, height: 700 } })
  page.on('pageerror', (error) => console.error(error))
  await openSettings(page, address)
  const key = (code: string) => () => page.keyboard.press(code)
  const before = await walk(page, { down: key('ArrowDown'), right: key('ArrowRight'), press: key('Enter') })
  // Without this, a walk that reached few or no rows would leave little to compare, and the test
  // could still pass.
  assert.ok(before.size > 20, [...before.keys()].join())
  before.set('Quality', 'Custom') // shown as soon as another graphics setting is changed

  await openSettings(page, address)
  // This walk changes nothing, so `right` is not called. `press` is still needed to open the
  // sections.
  const after = await walk(page, { down: key('ArrowDown'), right: async () => {}, press: key('Enter') }, false)
  for (const [name, value] of before) assert.equal(after.get(name), value, `${name} after a reload`)

  const language = page.locator('select').first()
  // `walk` leaves the language alone, so its change and its survival of a reload are checked here.
  await language.selectOption({ label: 'Deutsch' })
  await page.waitForSelector('h2:text-is("Einstellungen")')
  await page.reload()
  await page.getByRole('button', { name: 'Einstellungen' }).waitFor()

  // The new page does not share the stored settings of the keyboard walk, so the gamepad starts
  // from the defaults.
  const padPage = await browser.newPage({ viewport: { width: 1000, height: 700 } })
  await plugInPad(padPage)
  await openSettings(padPage, address)
  const pad = (button: number) => () => pressPad(padPage, button)
  const byPad = await walk(padPage, { down: pad(DPAD_DOWN), right: pad(DPAD_RIGHT), press: pad(A) })
  // The rows depend on the device in use: with a gamepad its right stick can be set, and turning
  // by mouse is not offered.
  assert.ok(byPad.has('Right Stick') && !byPad.has('Mouse Turn') && !byPad.has('Remap Keys'))
  await padPage.close()

  await page.evaluate(() => localStorage.clear())
  await creditsNameWhatIsCarried(page, built)
  await page.close()
  await followsInGame(browser, address)
}

async function openMenu(page: Page, address: string): Promise<void> {
  await paintMenu(page)
  await page.goto(address)
  await skipSplash(page)
}

async function creditsNameWhatIsCarried(page: Page, built: string): Promise<void> {
  await openMenu(page, built)
  await page.getByRole('button', { name: 'Credits' }).click()
  // The licence text is looked for in an open entry, so the entries have to be unfolded first.
  for (const work of ['Overpass', 'three', 'howler']) await page.click(`summary:has-text("${work}")`)
  await page.waitForSelector('details[open] pre:text("Permission is hereby granted")')
  await page.keyboard.press('Escape')
  await page.waitForSelector('.credits', { state: 'detached' })
}

async function openSettings(page: Page, address: string): Promise<void> {
  await openMenu(page, address)
  await page.getByRole('button', { name: 'Settings' }).click()
  await page.waitForSelector('.settings-content')
  await page.waitForTimeout(400) // presses right after the settings open count for the screen before
}

/** Name and value of the row that has the focus. */
const focused = (page: Page) =>
  page.evaluate(async () => {
    // Two frames give the page time to move the focus and to show a changed value before both are
    // read.
    for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame)
    const row = document.activeElement
    // A row with a `span` takes its name from there. Otherwise the whole text counts, without the
    // first plus or minus sign, so that a name stays the same whether its section is folded or
    // not.
    const name = row?.querySelector('span')?.textContent ?? row?.textContent?.replace(/[−+]/, '').trim() ?? ''
    // The value is the text of the pressed option or of the slider's output, or else the value of
    // a select. A row with none of these has the value undefined.
    const value = row?.querySelector('[aria-pressed=true], output')?.textContent ?? row?.querySelector('select')?.value
    return { name, value, isHeader: row?.matches('.header') === true }
  })

/**
 * Moves from the first row to the last and opens each section. Changes each value unless `isChanging` is false, and
 * returns the values by the names of their rows.
 */
async function walk(page: Page, device: Device, isChanging = true): Promise<Map<string, string | undefined>> {
  const values = new Map<string, string | undefined>()
  // The walk ends only when the focus reaches Close, so each `down` has to bring it closer. Rows
  // of the same name would overwrite each other in the map.
  for (;;) {
    await device.down()
    const row = await focused(page)
    if (row.name === 'Close') return values
    // Remapping opens a list of keys of its own, and another language would change the names by
    // which the rows are known.
    if (row.name === 'Remap Keys' || row.name === 'Language') continue
    // Sections are opened even when nothing is to be changed, since their rows could not be
    // reached otherwise.
    if (row.isHeader || row.name === 'Advanced') await device.press()
    else if (isChanging) {
      if (row.value?.endsWith('%')) await device.right()
      else await device.press()
      const { value } = await focused(page)
      // A slider at its upper end can't go further: 100% may stay at 100%, but 80% that stays at
      // 80% fails.
      const isAtItsEnd = row.value === '100%' && value === '100%' // volumes
      assert.ok(isAtItsEnd || value !== row.value, `${row.name} stays at ${value}`)
      values.set(row.name, value)
    } else values.set(row.name, row.value)
  }
}

/** Settings to change in a running game: section, name, new value, and what then has to hold. */
const EFFECTS: [section: string, control: string, wish: string, holds: (game: GameContext) => unknown][] = [
  ['Graphics', 'Render Scale', '1', ({ world }) => world?.renderer.getPixelRatio() === 1],
  ['Graphics', 'Ambient Occlusion', 'Off', ({ world }) => world?.postProcessingManager.ssaoEnabled === false],
  ['Graphics', 'Depth of Field', 'On', ({ view }) => view.vignetteMode === 'dof'],
  ['Graphics', 'Screen Distortion', 'Off', ({ world }) => world?.cooEffectManager.screenDistortionEnabled === false],
  ['Graphics', 'Nebula', 'Off', ({ world }) => world?.fogManager.nebula.mesh.visible === false],
  [
    'Graphics',
    'Building Ground Shadows',
    'Off',
    ({ world }) => world?.cityGrid.shaderManager?.groundShadowsEnabled === false,
  ],
  ['Interface', 'Text Size', 'L', ({ store }) => store.pigeonTextScale === 2],
  ['Interface', 'Hide Pigeon Chatter', 'On', ({ store }) => store.hideNonClueText],
  ['Interface', 'Reduce Motion', 'On', ({ world }) => world?.playerManager.cameraController?.isReducedMotion()],
  ['Interface', 'Comfort Vignette', 'On', ({ world }) => world?.postProcessingManager.comfortVignetteStrength === 0.65],
  ['Interface', 'Always on Top', 'On', () => Reflect.get(window, 'isOnTop')],
  ['Controls', 'Turn Sensitivity', '150', ({ world }) => world?.playerManager.turnSensitivity === 1.5],
  ['Controls', 'Look Sensitivity', '150', ({ world }) => world?.inputHandler._lookSensitivity === 1.5],
  ['Controls', 'Camera Distance', '70', ({ world }) => world?.playerManager.cameraController?._distanceScale === 0.7],
  [
    'Controls',
    'Flight Free-Look',
    'Off',
    ({ world }) => world?.playerManager.cameraController?.config.flightLook.enabled === false,
  ],
  ['Controls', 'Invert Y Axis', 'On', ({ world }) => world?.inputHandler._invertYAxis],
  ['Controls', 'Invert Look Y', 'On', ({ world }) => world?.inputHandler._invertLookY],
  ['Controls', 'Mouse Altitude', 'On', ({ world }) => world?.inputHandler.isMouseAltitudeEnabled()],
  ['Controls', 'Mouse Turn', 'On', ({ world }) => world?.inputHandler._mouseTurnEnabled],
  ['Audio', 'Volume Control', '50', () => Reflect.get(window, 'Howler').volume() === 0.5],
]

/**
 * Settings that are changed during a pause take effect at once, and so does their reset. This holds even if the page
 * may store nothing.
 */
async function followsInGame(browser: Browser, address: string): Promise<void> {
  // With two device pixels per CSS pixel, a render scale of 1 differs from the pixel ratio at the
  // start, so that the change can be seen.
  const page = await open(browser, address + CITY, { viewport: { width: 640, height: 360 }, deviceScaleFactor: 2 })
  await play(page)
  await drawCity(page, false)
  await page.evaluate(() => {
    window.game?.pause.toggle()
    // Stands in for the desktop program and records the request in `window.isOnTop`, which the
    // condition of 'Always on Top' reads.
    const desktopShell = { setAlwaysOnTop: (isOnTop: boolean) => Object.assign(window, { isOnTop }) }
    Object.assign(window, { desktopShell })
    // From here on, calling a method of `localStorage` throws, as null has none.
    Object.defineProperty(window, 'localStorage', { value: null })
  })
  await page.getByRole('button', { name: 'Settings' }).click()
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
  let opened = ''
  for (const [section, control, wish, holds] of EFFECTS) {
    // Each section is opened once, when its first entry comes up, so entries of one section have
    // to stand together in `EFFECTS`. Graphics has to be the first, because the fold is opened
    // only while `opened` is empty.
    if (section !== opened) await press(section)
    if (section === 'Graphics' && !opened) await page.locator('.fold').click()
    opened = section
    // The condition is sent to the page as source text and called there with the game. It can use
    // its parameter and the page's globals, but no import or variable of this module. `Boolean`
    // lets conditions return undefined or other values that are not booleans.
    const isIn = (expected: boolean) =>
      page.waitForFunction(`Boolean((${holds})(window.game)) === ${expected}`, undefined, { timeout: 20_000 })
    // The condition must not hold yet, or the change would prove nothing.
    await isIn(false)
    const slider = page.getByRole('slider', { name: control })
    // A slider takes the number as it is, in percent: 150 for Turn Sensitivity becomes the factor
    // 1.5 in the game. Other controls have a button for each value, such as 'Nebula: Off'.
    if (await slider.count()) await slider.fill(wish)
    else await press(`${control}: ${wish}`)
    await isIn(true)
  }
  await press('Controls')
  await remapsByKeys(page)
  await speaksAnotherLanguage(page)

  const reset = page.locator('[data-reset-defaults]')
  /**
   * Presses the reset button for the first time: a second press resets. The page scrolls before, since scrolling in
   * between cancels the reset.
   */
  const arm = async () => {
    await reset.scrollIntoViewIfNeeded()
    // Lets the scrolling come to an end before the click.
    await page.waitForTimeout(300)
    await reset.click()
    await page.waitForSelector('.armed')
  }
  await arm()
  // Pressing anything else has to cancel the reset, so it must be armed again afterwards.
  await press('Audio')
  await page.waitForSelector('.armed', { state: 'detached' })
  await arm()
  // Mouse Turn was switched on by `EFFECTS`. That it still is shows that the first press alone
  // resets nothing.
  assert.equal(await page.evaluate(() => window.game?.store.mouseTurn), true)
  await reset.click()
  // There is no waiting here, unlike in `isIn`: after the reset each condition has to be false at
  // once.
  for (const [, control, , holds] of EFFECTS)
    assert.equal(await page.evaluate(`Boolean((${holds})(window.game))`), false, `${control} after a reset`)
  // Escape closes the settings but must not resume the game behind them.
  await page.keyboard.press('Escape')
  await page.waitForSelector('.settings-overlay', { state: 'detached' })
  assert.equal(await page.evaluate(() => window.game?.store.isPaused), true)
}

/** Keys can be chosen without a mouse, and the game does not react to them meanwhile. */
async function remapsByKeys(page: Page): Promise<void> {
  // The first Enter opens the list of keys and the second waits for a new key, which is W.
  // Backward thus gets W, and forward ends up with S instead of sharing W or having no key.
  const keys = ['Enter', 'm', 'ArrowDown', 'ArrowDown', 'Enter', 'w', 'Escape']
  await page.locator('.row', { hasText: 'Remap Keys' }).focus()
  for (const key of keys) await page.keyboard.press(key)
  // The last Escape closes only this list. The settings stay open for the steps that follow.
  await page.waitForSelector('.keys', { state: 'detached' })
  const codes = await page.evaluate(() => {
    const { inputHandler } = window.game?.world ?? {}
    return [inputHandler?._keyBindings.forward, inputHandler?._keyBindings.backward]
  })
  assert.deepEqual(codes, [['KeyS'], ['KeyW']])
}

async function speaksAnotherLanguage(page: Page): Promise<void> {
  // Adds a language to the running page that has just the two texts checked below: the title of
  // the settings and a button of the map menu behind them. Both have to change without a reload.
  const content = `
    import { i18n, LANGUAGE_OPTIONS } from '/src/i18n/i18n.ts'
    i18n.global.setLocaleMessage('xx', { mainMenuSettings: { title: 'Gurr' }, bigMap: { continue: 'Gu' } })
    LANGUAGE_OPTIONS.push({ value: 'xx', label: 'Pigeon' })`
  await page.addScriptTag({ type: 'module', content })
  // A changed setting makes the page list the rows again, with the new language.
  await page.getByRole('slider', { name: 'Turn Sensitivity' }).fill('120')
  await page.locator('select').selectOption({ label: 'Pigeon' })
  await page.waitForSelector('h2:text-is("Gurr")')
  assert.equal(await page.locator('.big-map .primary').innerText(), 'Gu')
  // The steps after this one find their buttons by English names.
  await page.locator('select').selectOption({ label: 'English' })
}
