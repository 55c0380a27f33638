import type { AnalogStick } from '../heldControls'

/** State of the controls on a touchscreen. */
export class TouchControls {
  enabled = false
  /** Deflection of the joystick beyond its dead zone. */
  readonly stick: AnalogStick = { stickX: 0, stickY: 0, active: false }
  altitude = 0 // altitude button that is held: -1 "Fly up", 1 "Fly down", 0 none
  readonly look = { x: 0, y: 0 }
  /** The finger that turns the view, and where it touched the screen first. */
  swipe: { finger: number; x: number; y: number } | null = null
}
