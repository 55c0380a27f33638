import type { AnalogStick } from '../heldControls'

export type GamepadType = 'playstation' | 'nintendo' | 'xbox' | 'generic'

/**
 * State of a controller in one frame, read from the browser or from Steam Input. Sticks are given beyond their dead
 * zone; y grows towards the player.
 */
export class PadReading {
  stickX = 0
  stickY = 0
  lookX = 0
  lookY = 0
  climb = 0 // 0..1
  descend = 0 // 0..1
  turnLeft = false
  turnRight = false
  coo = false
  land = false
  pause = false
  /** Whether any button is down, even one without a use in flight. */
  pressed = false
  /** The browser's name of the gamepad; empty under Steam Input. */
  id = ''
}

/** State of the controller in flight. */
export class PadState {
  readonly now = new PadReading()
  readonly before = { coo: false, land: false, pause: false } // buttons in the previous frame

  readonly stick: AnalogStick = { stickX: 0, stickY: 0, active: false }
  /** Turn of the view by the right stick, -1..1. It returns slowly when the stick is released. */
  readonly look = { x: 0, y: 0, active: false }
  altitude = 0 // vertical input: -1 climbs, 1 descends
  braking = false
  lookedAroundAt: number | null = null // when the view around a braking bird was last updated, ms

  // Flicks of the left stick. Another one counts after the stick was back near its centre. Times are milliseconds.
  rollArmed = true
  rollFlick = 0 // side of the last flick: -1 left, 1 right
  rollFlickAt = 0
  clapArmed = true
  clapFlickAt = 0

  /** The browser's index of the gamepad in use. */
  index: number | null = null
  steamWasActive = false
  steamTypeAsked = false
}
