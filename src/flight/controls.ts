import type { LookLimits } from '@/input/lookAround'

/** What flies the bird this frame: the player's input or the autopilot's. */
export interface FlightInput {
  movingForward: boolean
  movingBackward: boolean // brakes
  rotatingLeft: boolean
  rotatingRight: boolean
  rotationAxisX?: number // -1..1, positive turns left; goes before the two flags
}

/** What the camera asks of them. Angles in radians, deflections -1..1, positive y towards the player or the ground. */
export interface CameraControls {
  getMouseScreenOffset(): { x: number; y: number }
  getFlightLookOffset?(): { x: number; y: number }
  isRightStickActive?(): boolean
  getLookOffset(): { x: number; y: number } // yaw and pitch, turned while the bird brakes
  resetLookOffset(): void
  setLookAroundLimits?(limits: LookLimits): void
  getInputState?(): { rotationAxisX?: number }
  getLookStick?(): { x: number; y: number } // how far it is pushed now
  consumePerchLookDelta?(): { x: number; y: number } // px since the last call
}

/** What the flight asks of the input devices. Vertical input follows the screen: negative climbs, positive dives. */
export interface FlightControls extends CameraControls {
  getAnalogInput(): { stickX: number; stickY: number; active: boolean } | null
  consumeRollRequest(): number // -1 left, 1 right, 0 none
  consumeClapRequest(): boolean
  getMouseScreenOffset(): { x: number; y: number } // -1..1
  getKeyboardFlightIntentY(): number // -1, 0 or 1
  getScrollAltitudeIntentY(): number
  getLastInputDevice(): string
  isTouchControlsEnabled(): boolean
  isMouseAltitudeEnabled(): boolean
  isGamepadAltitudeActive(): boolean
}
