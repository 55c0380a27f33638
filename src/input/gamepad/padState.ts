import type { AnalogStick } from '../heldControls'

export type GamepadType = 'playstation' | 'nintendo' | 'xbox' | 'generic'

/** A controller in one frame, whichever way it came in. Sticks are past their dead zone; y grows towards the player. */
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
  /** Any button is down, if only one that means nothing in flight. */
  pressed = false
  /** What the browser calls the pad; empty under Steam Input. */
  id = ''
}

/** What the flight remembers of the controller. */
export class PadState {
  readonly now = new PadReading()
  readonly before = { coo: false, land: false, pause: false }

  readonly stick: AnalogStick = { stickX: 0, stickY: 0, active: false }
  /** The right stick, which fades out when it is let go. */
  readonly look = { x: 0, y: 0, active: false }
  altitude = 0 // -1 climbs, 1 descends
  braking = false
  lookedAroundAt: number | null = null // ms

  // A flick counts once the stick has been back near its centre. Times in ms.
  rollArmed = true
  rollFlick = 0 // side of the last one: -1 left, 1 right
  rollFlickAt = 0
  clapArmed = true
  clapFlickAt = 0

  /** The browser's number of the pad in use. */
  index: number | null = null
  steamWasActive = false
  steamTypeAsked = false
}
