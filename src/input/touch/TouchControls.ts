import type { AnalogStick } from '../heldControls'

/** What the handler remembers of the fingers. */
export class TouchControls {
  enabled = false
  /** The joystick on the screen, past its dead zone. */
  readonly stick: AnalogStick = { stickX: 0, stickY: 0, active: false }
  altitude = 0 // -1 while "Fly up" is held, 1 while "Fly down" is
  readonly look = { x: 0, y: 0 }
  /** The finger that looks around, and where it came down. */
  swipe: { finger: number; x: number; y: number } | null = null
}
