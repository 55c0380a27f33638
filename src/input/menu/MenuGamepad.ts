import type { SteamMenuRecord } from '@/host/steam'
import { firstConnectedPad, GAMEPAD_AXES, GAMEPAD_BUTTONS } from '../gamepad/gamepadNames'
import { SteamInputState } from '../steam/SteamInputState'

export interface MenuGamepadOptions {
  /** Called when one of GAMEPAD_BUTTONS is pressed or released. */
  onButton?: (button: number, pressed: boolean) => void
  /** Called for every axis in every frame, whether it has changed or not. */
  onAxis?: (axis: number, value: number) => void
  /** Deflection of an axis below which 0 is reported. Larger ones are reported as they are. */
  deadzone?: number
  /** Whether the left stick presses the d-pad's buttons, too. */
  emulateStickAsDpad?: boolean
  stickDpadThreshold?: number
  /** Whether a held direction is reported as pressed again and again. */
  repeatDirections?: boolean
  repeatDelayMs?: number
  repeatIntervalMs?: number
}

const { A, B, DPAD_UP, DPAD_DOWN, DPAD_LEFT, DPAD_RIGHT } = GAMEPAD_BUTTONS
const { LEFT_X, LEFT_Y, RIGHT_X, RIGHT_Y } = GAMEPAD_AXES
const DIRECTIONS = [DPAD_UP, DPAD_DOWN, DPAD_LEFT, DPAD_RIGHT]

/** How long presses are ignored after the start: they may have been meant for the previous screen. */
const PRESS_GUARD_MS = 300

/** Reads the controller for one menu once a frame, and reports it as a standard gamepad: presses, releases and axes. */
export class MenuGamepad {
  readonly #options: Required<MenuGamepadOptions>
  readonly #pressed: boolean[] = []
  readonly #axes: number[] = []
  readonly #wasPressed: boolean[] = []
  readonly #stickWas = [false, false, false, false]
  readonly #heldSince: (number | null)[] = [null, null, null, null]
  readonly #lastPressAt = [0, 0, 0, 0]
  #ignorePressesUntil = 0
  #steamInputMode = false
  #running = false
  #disposed = false
  #frame = 0

  constructor(options: MenuGamepadOptions = {}) {
    this.#options = {
      onButton: () => {},
      onAxis: () => {},
      deadzone: 0.15,
      emulateStickAsDpad: true,
      stickDpadThreshold: 0.5,
      repeatDirections: false,
      repeatDelayMs: 400,
      repeatIntervalMs: 90,
      ...options,
    }
    window.addEventListener('gamepadconnected', this.start)
  }

  readonly start = (): void => {
    if (this.#disposed || this.#running) return
    this.#running = true
    this.#guardPresses()
    this.#poll()
  }

  stop(): void {
    this.#running = false
    cancelAnimationFrame(this.#frame)
    this.#forget()
  }

  dispose(): void {
    this.#disposed = true
    this.stop()
    window.removeEventListener('gamepadconnected', this.start)
  }

  /** Reads Steam Input's "Menu" actions instead of the browser's gamepad, as long as Steam Input has a controller. */
  setSteamInputMode(enabled: boolean): void {
    if (enabled === this.#steamInputMode) return
    this.#steamInputMode = enabled
    if (!enabled) return
    const steam = SteamInputState.getInstance()
    steam.start()
    steam.setActionSet('Menu')
    this.#guardPresses()
  }

  readonly #poll = (): void => {
    // The next frame is requested first, so that a callback can stop or restart this poller.
    this.#frame = requestAnimationFrame(this.#poll)
    if (this.#steamInputMode && SteamInputState.getInstance().isActive()) {
      const menu = SteamInputState.getInstance().getMenuState()
      if (!menu) return
      this.#readSteam(menu)
    } else {
      const pad = firstConnectedPad()
      if (pad) this.#readPad(pad)
      else this.#forget()
    }
    const now = performance.now()
    this.#reportButtons(now)
    this.#reportAxes()
    if (this.#options.emulateStickAsDpad && this.#axes.length >= 2) this.#reportStick(now)
    if (this.#options.repeatDirections) this.#repeatHeld(now)
  }

  #readPad(pad: Gamepad): void {
    this.#pressed.length = pad.buttons.length
    this.#axes.length = pad.axes.length
    for (let i = 0; i < pad.buttons.length; i++) this.#pressed[i] = pad.buttons[i].pressed
    for (let i = 0; i < pad.axes.length; i++) this.#axes[i] = pad.axes[i]
  }

  #readSteam(menu: SteamMenuRecord): void {
    this.#pressed.length = 16
    this.#pressed.fill(false)
    this.#pressed[A] = menu.select === true
    this.#pressed[B] = menu.back === true
    this.#pressed[DPAD_UP] = menu.up === true
    this.#pressed[DPAD_DOWN] = menu.down === true
    this.#pressed[DPAD_LEFT] = menu.left === true
    this.#pressed[DPAD_RIGHT] = menu.right === true
    this.#axes[LEFT_X] = menu.stick?.x ?? 0
    this.#axes[LEFT_Y] = -(menu.stick?.y ?? 0)
    this.#axes[RIGHT_X] = menu.look?.x ?? 0
    this.#axes[RIGHT_Y] = -(menu.look?.y ?? 0)
  }

  #reportButtons(now: number): void {
    for (let button = 0; button < this.#pressed.length; button++) {
      const pressed = this.#pressed[button]
      if (pressed === (this.#wasPressed[button] ?? false)) continue
      this.#wasPressed[button] = pressed
      this.#report(button, pressed, now)
    }
  }

  #reportAxes(): void {
    const { onAxis, deadzone } = this.#options
    for (let axis = 0; axis < this.#axes.length; axis++) {
      const value = this.#axes[axis]
      onAxis(axis, Math.abs(value) < deadzone ? 0 : value)
    }
  }

  #reportStick(now: number): void {
    const threshold = this.#options.stickDpadThreshold
    const x = this.#axes[LEFT_X]
    const y = this.#axes[LEFT_Y]
    for (let i = 0; i < DIRECTIONS.length; i++) {
      const along = i === 0 ? -y : i === 1 ? y : i === 2 ? -x : x
      const pushed = along > threshold
      if (pushed === this.#stickWas[i]) continue
      this.#stickWas[i] = pushed
      this.#report(DIRECTIONS[i], pushed, now)
    }
  }

  #repeatHeld(now: number): void {
    const { onButton, repeatDelayMs, repeatIntervalMs } = this.#options
    for (let i = 0; i < DIRECTIONS.length; i++) {
      const since = this.#heldSince[i]
      if (!this.#pressed[DIRECTIONS[i]] && !this.#stickWas[i]) {
        this.#heldSince[i] = null
      } else if (since === null) {
        this.#heldSince[i] = this.#lastPressAt[i] = now
      } else if (now - since >= repeatDelayMs && now - this.#lastPressAt[i] >= repeatIntervalMs) {
        this.#lastPressAt[i] = now
        onButton(DIRECTIONS[i], true)
      }
    }
  }

  /** Reports a press or a release. An ignored press stays ignored, however long the button is held. */
  #report(button: number, pressed: boolean, now: number): void {
    if (pressed && now < this.#ignorePressesUntil) return
    this.#options.onButton(button, pressed)
  }

  #guardPresses(): void {
    this.#ignorePressesUntil = performance.now() + PRESS_GUARD_MS
  }

  /** Clears the state of the controller. If a callback stops the poller, this also ends the reports of that frame. */
  #forget(): void {
    this.#pressed.length = this.#axes.length = 0
    this.#wasPressed.length = 0
    this.#stickWas.fill(false)
    this.#heldSince.fill(null)
  }
}
