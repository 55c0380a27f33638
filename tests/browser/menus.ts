import assert from 'node:assert/strict'
import type { Browser, Page } from 'playwright-core'
import { GAMEPAD_BUTTONS } from '@/input/gamepad/gamepadNames'
import { meetSoulmate, play } from '../tools'
import type { showMenu } from './pages/menu'

declare global {
  interface Window {
    menu: ReturnType<typeof showMenu>
    pad: { connected: boolean; buttons: { pressed: boolean; value: number }[]; axes: number[] }
  }
}

/** Menus have one focused row, which keyboard, gamepad and mouse all move. */
export default async function (browser: Browser, address: string): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 320, height: 180 } })
  page.on('pageerror', (error) => console.error(error))
  await plugInPad(page)
  await page.route(`${address}/menu`, (route) => route.fulfill({ contentType: 'text/html', body: '<!doctype html>' }))
  await page.goto(`${address}/menu`)
  const content = "import { showMenu } from '/tests/browser/pages/menu.ts'; window.menu = showMenu()"
  await page.addScriptTag({ type: 'module', content })
  await page.waitForFunction(() => window.menu)
  await leadsThroughRows(page)
  await isSilentUnderPanel(page)
  await ignoresEarlierPresses(page)
  await marksNothingForFingers(page)
  await leavesNothing(page)
  await playsByPadAlone(browser, address)
}

const { A, B, START, DPAD_UP, DPAD_DOWN, DPAD_LEFT, DPAD_RIGHT } = GAMEPAD_BUTTONS

/** Gives the page a list of gamepads with one in it, `window.pad`, since a test cannot plug one in. */
export async function plugInPad(page: Page): Promise<void> {
  await page.addInitScript(() => {
    const buttons = Array.from({ length: 17 }, () => ({ pressed: false, value: 0 }))
    const pad = { id: 'Xbox Wireless Controller', index: 0, connected: true, axes: [0, 0, 0, 0], buttons }
    Object.assign(window, { pad })
    Object.assign(navigator, { getGamepads: () => [pad, null, null, null] })
  })
}

/** Presses a button of the gamepad for two frames, so that the page notices it. */
export const pressPad = (page: Page, button: number) =>
  page.evaluate(async (button) => {
    for (const pressed of [true, false]) {
      window.pad.buttons[button].pressed = pressed
      for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame)
    }
  }, button)

/** Moves the cursor that a gamepad has on the map to the middle of an element, and presses A. */
export async function clickByPad(page: Page, selector: string): Promise<void> {
  await page.evaluate(async (selector) => {
    const middle = (selector: string) => {
      const { x, y, width, height } = document.querySelector(selector)?.getBoundingClientRect() ?? new DOMRect()
      return [x + width / 2, y + height / 2]
    }
    const { axes } = window.pad
    for (axes[0] = 1; axes[0] || axes[1]; ) {
      await new Promise(requestAnimationFrame)
      const to = middle(selector)
      if (to[0] > innerWidth || to[1] > innerHeight) throw new Error(`${selector} is outside the window`)
      for (const [axis, from] of middle('.cursor').entries()) {
        const way = to[axis] - from
        axes[axis] = Math.abs(way) < 4 ? 0 : Math.max(-1, Math.min(1, way / 8))
      }
    }
  }, selector)
  await pressPad(page, A)
}

/** Pushes the left stick of the gamepad for two frames, then releases it. */
const pushStick = (page: Page, x: number, y: number) =>
  page.evaluate(
    async (axes) => {
      for (const [index, value] of [...axes, 0, 0].entries()) {
        window.pad.axes[index % 2] = value
        if (index % 2) for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame)
      }
    },
    [x, y],
  )

const set = (page: Page, changes: Parameters<Window['menu']['set']>[0]) =>
  page.evaluate((changes) => window.menu.set(changes), changes)

/** Waits until a menu that has just opened accepts presses: at first they count for the screen before it. */
const settle = (page: Page) => page.waitForTimeout(350)

/**
 * Calls `act`, then checks which row has the focus in the browser, in the menu and by its looks (`marked`), and which
 * actions were called (`said`).
 */
async function leads(page: Page, act: () => Promise<unknown>, focus: string, said = '', marked = focus) {
  await act()
  await page.evaluate(() => new Promise(requestAnimationFrame))
  const found = await page.evaluate(() => ({ ...window.menu.focus(), said: window.menu.said() }))
  assert.deepEqual(found, { own: focus, told: focus, marked, said }, String(act))
}

async function leadsThroughRows(page: Page): Promise<void> {
  const key = (code: string) => () => page.keyboard.press(code)
  const pad = (button: number) => () => pressPad(page, button)
  await leads(page, () => set(page, { isShown: true }), 'play')
  await settle(page)
  await leads(page, key('ArrowUp'), 'code')
  await leads(page, pad(DPAD_DOWN), 'play')
  await leads(page, () => pushStick(page, 0, 0.9), 'guest') // skips the locked row
  await leads(page, key('Enter'), 'guest', 'guest')
  await leads(page, () => set(page, { isGuestLocked: true }), 'guest') // a locked row keeps the focus
  await leads(page, key('Enter'), 'guest')
  await leads(page, pad(A), 'guest')
  await leads(page, key('ArrowUp'), 'play')
  await leads(page, key('ArrowDown'), 'volume') // but doesn't get it
  await set(page, { isGuestLocked: false })
  await leads(page, key('ArrowUp'), 'guest')
  await leads(page, () => set(page, { hasGuest: false }), 'volume')
  await leads(page, key('ArrowRight'), 'volume', 'louder')
  await leads(page, pad(DPAD_LEFT), 'volume', 'quieter')
  await leads(page, key('Space'), 'volume', 'mute')
  await leads(page, key('Tab'), 'volume', 'game hears Tab') // moves the focus to the button in that row
  await leads(page, key('Space'), 'volume', 'off')
  await leads(page, pad(A), 'volume', 'off')
  await leads(page, key('ArrowDown'), 'code')
  await leads(page, () => page.keyboard.type('c c'), 'code')
  assert.equal(await page.inputValue('input'), 'c c')
  await leads(page, pad(DPAD_UP), 'volume')
  await leads(page, key('c'), 'volume', 'centre')
  await leads(page, key('w'), 'volume', 'game hears KeyW')
  await leads(page, () => set(page, { hasGuest: true }), 'volume')
  await leads(page, () => page.click('text=guest'), 'guest', 'guest', '')
  await leads(page, () => page.mouse.click(300, 170), '')
  await leads(page, key('Enter'), '', 'play')
  await leads(page, pad(A), '', 'play')
  await leads(page, key('Escape'), '', 'back')
  await leads(page, pad(B), '', 'back')
}

/** While a panel lies over the menu, only the panel hears keys and gamepad. The menu keeps its focus. */
async function isSilentUnderPanel(page: Page): Promise<void> {
  await leads(page, () => page.keyboard.press('ArrowDown'), 'play')
  await leads(page, () => page.keyboard.press('ArrowDown'), 'guest')
  for (const close of [() => page.keyboard.press('Escape'), () => pressPad(page, B), () => pressPad(page, A)]) {
    await set(page, { isPanelOpen: true })
    await settle(page)
    assert.equal(await page.locator(':focus').count(), 0)
    await page.keyboard.press('Tab')
    assert.equal(await page.locator(':focus').innerText(), 'done')
    await page.keyboard.press('ArrowDown')
    await page.keyboard.press('c')
    assert.equal(await page.locator(':focus').innerText(), 'done')
    await leads(page, close, 'guest', 'game hears Tab, game hears KeyC')
  }
}

/** A key or button does not press a row if it was already held or pressed again and again when the menu opened. */
async function ignoresEarlierPresses(page: Page): Promise<void> {
  const { keyboard } = page
  const hold = (isHeld: boolean) =>
    page.evaluate(
      ([button, isHeld]) => {
        window.pad.buttons[button].pressed = isHeld
      },
      [A, isHeld] as const,
    )
  const open = async (during: () => Promise<unknown>) => {
    await set(page, { isShown: false })
    await during()
    await page.evaluate(() => window.menu.said())
    await set(page, { isShown: true })
  }

  for (const code of ['Space', 'Enter']) {
    await open(() => keyboard.down(code))
    await settle(page)
    await keyboard.down(code) // a held key repeats
    await leads(page, () => keyboard.up(code), 'play')
    await leads(page, () => keyboard.press(code), 'play', 'play')
  }
  await open(() => hold(true))
  await settle(page)
  await leads(page, () => hold(false), 'play')
  await leads(page, () => pressPad(page, A), 'play', 'play')

  const hammer = async () => {
    for (let coo = 0; coo < 8; coo++) await keyboard.press('Space', { delay: 60 })
  }
  await open(hammer)
  await leads(page, hammer, 'play')
  await settle(page)
  await leads(page, () => keyboard.press('Space'), 'play', 'play')
}

/** A menu that opens after a touch has the focus, but shows it only when a key moves it, or if there is a gamepad. */
async function marksNothingForFingers(page: Page): Promise<void> {
  const openByTouch = async (hasPad: boolean) => {
    await set(page, { isShown: false })
    await page.evaluate((hasPad) => {
      window.pad.connected = hasPad
      dispatchEvent(new PointerEvent('pointerdown', { pointerType: 'touch' }))
    }, hasPad)
    await set(page, { isShown: true })
  }
  await leads(page, () => openByTouch(false), 'play', '', '')
  await settle(page)
  await leads(page, () => page.keyboard.press('ArrowDown'), 'guest')
  await leads(page, () => openByTouch(true), 'play')
}

async function leavesNothing(page: Page): Promise<void> {
  const inspector = await page.context().newCDPSession(page)
  const isHeard = async (type: string, expression: string) => {
    const { result } = await inspector.send('Runtime.evaluate', { expression })
    const { listeners } = await inspector.send('DOMDebugger.getEventListeners', { objectId: result.objectId ?? '' })
    return listeners.some((listener) => listener.type === type)
  }
  assert.equal(await isHeard('keydown', 'document'), true)
  await set(page, { isShown: false })
  assert.equal(await isHeard('keydown', 'document'), false, 'a hidden menu hears no keys')
  assert.equal(await isHeard('gamepadconnected', 'window'), true)
  await page.evaluate(() => window.menu.close())
  assert.equal(await isHeard('gamepadconnected', 'window'), false)
}

/** A gamepad alone leads from the start menu through a game to the ending and back. */
async function playsByPadAlone(browser: Browser, address: string): Promise<void> {
  const page = await browser.newPage({ viewport: { width: 480, height: 270 } })
  page.on('pageerror', (error) => console.error(error))
  await plugInPad(page)
  await page.goto(address)
  const press = async (screen: string, ...buttons: number[]) => {
    await page.waitForSelector(screen)
    await settle(page)
    for (const button of buttons) await pressPad(page, button)
  }
  await press('.start-menu.revealed', A) // no entry has the focus yet
  assert.equal(await page.locator('.start-menu.leaving').count(), 0)
  await press('.start-menu', DPAD_DOWN, DPAD_DOWN, A)
  await press('.lobby', A) // here neither
  assert.equal(await page.innerText('.lobby h2'), 'Multiplayer')
  await press('.lobby', B)
  await press('.start-menu', DPAD_UP, A)
  await press('.briefing .shown', DPAD_LEFT)
  await press('h1:text-is("?")', A)
  await play(page)
  await press('.minimap-container', START)
  await press('.big-map')
  await clickByPad(page, '.big-map [id$=settings]')
  await press('.settings-content', B)
  await page.waitForSelector('.settings-overlay', { state: 'detached' })
  await press('.big-map', B)
  await page.waitForSelector('.big-map', { state: 'detached' })
  await meetSoulmate(page)
  await press('.ending .stats:not([inert])', DPAD_RIGHT, A)
  await press('.big-map', B)
  await page.waitForSelector('.big-map', { state: 'detached' })
  await press('.ending', DPAD_RIGHT, A)
  await press('.start-menu.revealed', DPAD_DOWN)
  assert.equal(await page.locator('.gamepad-focused').innerText(), 'Single Player')
}
