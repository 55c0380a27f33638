import assert from 'node:assert/strict'
import type { Howl } from 'howler'
import type { Browser, Page } from 'playwright-core'
import type { InputHandler } from '@/input/InputHandler'

declare global {
  interface Window {
    input: InputHandler
    cooSound: Howl
    coos: number
  }
}

/** Keyboard, mouse, gamepad, microphone and touch screen steer the bird through the events of a real browser. */
export default async function (browser: Browser, address: string): Promise<void> {
  const desk = await openInput(browser, address, false)
  await keys(desk)
  await mouse(desk)
  await gamepad(desk)
  await microphone(desk)
  await touch(await openInput(browser, address, true))
}

/** Opens a page at the game's address that has only an input handler, as `window.input`. */
async function openInput(browser: Browser, address: string, hasTouch: boolean): Promise<Page> {
  const page = await browser.newPage({ viewport: { width: 400, height: 200 }, hasTouch })
  page.on('pageerror', (error) => console.error(error))
  const html = `<!doctype html><body style="height: 100vh; margin: 0"><script type="module">
    import { InputHandler } from '/src/input/InputHandler.ts'
    import { playerCooSound } from '/src/input/microphone/playerCooSound.ts'
    window.input = new InputHandler()
    window.cooSound = playerCooSound
  </script>`
  await page.route(`${address}/devices`, (route) => route.fulfill({ contentType: 'text/html', body: html }))
  await page.route('**/playercoo.mp3', (route) => route.fulfill({ contentType: 'audio/wav', body: silence(1) }))
  await page.goto(`${address}/devices`)
  await page.waitForFunction(() => window.cooSound?.state() === 'loaded')
  await page.evaluate(() => {
    const { input } = window
    const game = { showInstructions: false, isPaused: false, showGameOver: false }
    window.coos = 0
    input.setHandlers({ onCoo: () => void window.coos++ })
    input.registerEventListenersWithState(() => game)
    const frame = () => {
      input.updateGamepadState(game)
      input.updateFlightLookIdle()
      input.updateKeyboardFlightIntent()
      input.updateScrollAltitude()
      requestAnimationFrame(frame)
    }
    frame()
  })
  return page
}

/** Makes a silent WAV file: one channel of 8 bits, 8,000 samples a second. */
function silence(seconds: number): Buffer {
  const size = seconds * 8000
  // The header of the file: "RIFF", size, "WAVE", "fmt ", then the format in 16 bytes, and "data", size.
  const header = Uint32Array.of(
    ...[0x46464952, 36 + size, 0x45564157, 0x20746d66, 16, 0x10001, 8000, 8000, 0x80001, 0x61746164, size],
  )
  return Buffer.concat([Buffer.from(header.buffer), Buffer.alloc(size, 128)])
}

const state = (page: Page) => page.evaluate(() => window.input.getInputState())
const vertical = (page: Page) => page.evaluate(() => window.input.getMouseScreenOffset().y)
const cooIsOver = (page: Page) => page.waitForFunction(() => !window.cooSound.playing())
const coos = (page: Page) => page.evaluate(() => window.coos)

async function keys(page: Page): Promise<void> {
  await page.keyboard.down('w')
  await page.keyboard.down('ArrowLeft')
  assert.deepEqual(await state(page), {
    pressingSpace: false,
    movingForward: true,
    rotatingLeft: true,
    rotatingRight: false,
    movingBackward: false,
    rotationAxisX: 1,
  })
  await page.keyboard.up('w')
  await page.keyboard.up('ArrowLeft')
  assert.equal((await state(page)).movingForward, false)
  await page.keyboard.press('Space')
  await page.keyboard.press('Space')
  assert.equal(await coos(page), 1, 'a coo lasts as long as it sounds')
  await cooIsOver(page)
  await controls(page)
}

/** A focused button or text field gets its keys, and they don't steer the bird. */
async function controls(page: Page): Promise<void> {
  await page.evaluate(() => {
    document.body.innerHTML = '<button onclick="this.textContent += 1"></button><input>'
  })
  const button = page.locator('button')
  for (const key of ['Space', 'Enter']) await button.press(key)
  assert.equal(await button.innerText(), '11')
  await page.locator('input').pressSequentially('a w')
  assert.equal(await page.inputValue('input'), 'a w')
  assert.deepEqual([await coos(page), (await state(page)).movingForward], [1, false])
  await page.evaluate(() => document.body.replaceChildren())
}

async function mouse(page: Page): Promise<void> {
  await page.evaluate(() => window.input.setMouseTurn(true))
  await page.mouse.move(200, 100)
  await page.evaluate(() => document.body.requestPointerLock())
  await page.waitForFunction(() => document.pointerLockElement)
  await page.evaluate(() => window.input.centerVirtualPointer())
  await page.mouse.move(350, 100)
  const { rotationAxisX } = await state(page)
  assert.ok(rotationAxisX < -0.5, `a mouse far to the right turns right: ${rotationAxisX}`)
  await page.evaluate(() => document.exitPointerLock())
  await page.mouse.wheel(0, -100)
  await page.waitForFunction(() => window.input.getMouseScreenOffset().y === -1)
  await page.waitForFunction(() => window.input.getMouseScreenOffset().y === 0)
}

/** Gives the browser a list with one gamepad, since a test cannot plug one in. */
async function gamepad(page: Page): Promise<void> {
  await page.evaluate(() => {
    const buttons = Array.from({ length: 17 }, (_, index) => ({ pressed: index === 0, value: index === 7 ? 1 : 0 }))
    const pad = { id: 'Xbox Wireless Controller', index: 0, connected: true, axes: [1, 0, 0, 0], buttons }
    Object.assign(navigator, { getGamepads: () => [pad, null, null, null] })
  })
  await page.waitForFunction(() => window.input.getLastInputDevice() === 'gamepad')
  const { rotatingRight, pressingSpace } = await state(page)
  assert.deepEqual({ rotatingRight, pressingSpace }, { rotatingRight: true, pressingSpace: true })
  assert.equal(await vertical(page), -1)
  assert.equal(await page.evaluate(() => window.input.getGamepadType()), 'xbox')
  assert.equal(await coos(page), 2)
  await cooIsOver(page)
  await page.evaluate(() => Object.assign(navigator, { getGamepads: () => [] }))
  await page.waitForFunction(() => !window.input.isMovementInputActive())
}

/** A loud tone stands in for the player's voice, so that no microphone is asked for. */
async function microphone(page: Page): Promise<void> {
  await page.evaluate(() => {
    const audio = new AudioContext()
    const tone = audio.createOscillator()
    const volume = new GainNode(audio, { gain: 0 })
    const room = audio.createMediaStreamDestination()
    tone.connect(volume).connect(room)
    tone.start()
    navigator.mediaDevices.getUserMedia = async () => room.stream
    window.input.setSpeakToCoo(true)
    setTimeout(() => volume.gain.setValueAtTime(0.5, audio.currentTime), 300)
  })
  assert.equal(await coos(page), 2, 'silence is no coo')
  await page.waitForFunction(() => window.coos === 3)
  await page.evaluate(() => window.input.dispose())
}

async function touch(page: Page): Promise<void> {
  await page.evaluate(() => {
    window.input.enableTouchControls()
    window.input.registerTouchListeners()
  })
  const fingers = await page.context().newCDPSession(page)
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    fingers.send('Input.dispatchTouchEvent', { type, touchPoints })
  const look = () => page.evaluate(() => window.input.getFlightLookOffset().x)
  await send('touchStart', { x: 100, y: 100 })
  await send('touchMove', { x: 190, y: 100 })
  assert.equal(await look(), 0.5)
  await send('touchEnd')
  assert.equal(await look(), 0)
  assert.equal(await coos(page), 0, 'a swipe is no click')
}
