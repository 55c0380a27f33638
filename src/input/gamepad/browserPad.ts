/*
 * Finds the browser's gamepad in use and copies one frame of it into a shared reading. The chosen
 * pad's index stays in the state, so a second pad takes over when the first is gone. Sticks and
 * triggers arrive with their dead zones cut off.
 */
import { normalizeAxis } from '../heldControls'
import { firstConnectedPad, GAMEPAD_AXES, GAMEPAD_BUTTONS } from './gamepadNames'
import type { PadReading, PadState } from './padState'

const { A, Y, LB, RB, LT, RT, START, DPAD_UP, DPAD_DOWN, DPAD_LEFT, DPAD_RIGHT } = GAMEPAD_BUTTONS
const { LEFT_X, LEFT_Y, RIGHT_X, RIGHT_Y } = GAMEPAD_AXES
const TRIGGER_DEAD_ZONE = 0.06

/** The gamepad in use, or the first connected one when that is gone. */
export function activePad(state: PadState): Gamepad | null {
  // A missing index, an empty slot or a browser without `getGamepads` all end in the search for
  // the first connected pad.
  const inUse = state.index === null ? null : navigator.getGamepads?.()[state.index]
  const pad = inUse ?? firstConnectedPad()
  state.index = pad?.index ?? null
  return pad
}

export function readBrowserPad(pad: Gamepad, now: PadReading): void {
  const isDown = (button: number) => pad.buttons[button]?.pressed === true
  const axis = (index: number) => normalizeAxis(pad.axes[index] ?? 0)
  now.id = pad.id
  now.stickX = axis(LEFT_X)
  now.stickY = axis(LEFT_Y)
  now.lookX = axis(RIGHT_X)
  now.lookY = axis(RIGHT_Y)
  now.climb = isDown(RB) || isDown(DPAD_UP) ? 1 : normalizeTrigger(pad.buttons[RT]?.value)
  now.descend = isDown(LB) || isDown(DPAD_DOWN) ? 1 : normalizeTrigger(pad.buttons[LT]?.value)
  now.turnLeft = isDown(DPAD_LEFT)
  now.turnRight = isDown(DPAD_RIGHT)
  now.coo = isDown(A)
  now.land = isDown(Y)
  now.pause = isDown(START)
  now.pressed = pad.buttons.some((button) => button.pressed)
}

/** Deflection of a trigger beyond its dead zone, 0..1. */
export function normalizeTrigger(value = 0): number {
  // A pull of 0.53 gives (0.53 - 0.06) / 0.94 = 0.5, and exactly 0.06 still gives 0.
  return value > TRIGGER_DEAD_ZONE ? (value - TRIGGER_DEAD_ZONE) / (1 - TRIGGER_DEAD_ZONE) : 0
}
