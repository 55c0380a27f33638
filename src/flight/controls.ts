import type { LookLimits } from '@/input/lookAround'

/** Input that flies the bird in one frame, from the player or the autopilot. */
export interface FlightInput {
  movingForward: boolean
  movingBackward: boolean // whether the bird is to brake
  rotatingLeft: boolean
  rotatingRight: boolean
  rotationAxisX?: number // -1..1, positive turns left; overrides the two flags unless it is 0
}

/**
 * What the camera reads from the input devices. Angles are radians. Deflections are -1..1, with positive y towards the
 * player or the ground.
 */
export interface CameraControls {
  getMouseScreenOffset(): { x: number; y: number }
  getFlightLookOffset?(): { x: number; y: number }
  isRightStickActive?(): boolean
  getLookOffset(): { x: number; y: number } // yaw and pitch of the view around a braking bird
  resetLookOffset(): void
  setLookAroundLimits?(limits: LookLimits): void
  getInputState?(): { rotationAxisX?: number }
  getLookStick?(): { x: number; y: number } // present deflection of the right stick
  consumePerchLookDelta?(): { x: number; y: number } // travel of the mouse since the last call, px
}

/** What the flight reads from the input devices. Vertical input follows the screen: negative climbs, positive dives. */
export interface FlightControls extends CameraControls {
  getAnalogInput(): { stickX: number; stickY: number; active: boolean } | null
  consumeRollRequest(): number // side of the barrel roll: -1 left, 1 right, 0 none
  consumeClapRequest(): boolean
  getMouseScreenOffset(): { x: number; y: number } // steering, x and y -1..1
  getKeyboardFlightIntentY(): number // vertical input of the keys: -1, 0 or 1
  getScrollAltitudeIntentY(): number
  getLastInputDevice(): string
  isTouchControlsEnabled(): boolean
  isMouseAltitudeEnabled(): boolean
  isGamepadAltitudeActive(): boolean
}
