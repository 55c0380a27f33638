/** Controls of the bird that a device holds down. */
export interface HeldControls {
  pressingSpace: boolean // makes the bird coo
  movingForward: boolean
  rotatingLeft: boolean
  rotatingRight: boolean
  movingBackward: boolean // makes the bird brake
}

export interface InputState extends HeldControls {
  /** Turn axis, -1..1; positive turns left. */
  rotationAxisX: number
}

/** Deflection of a stick beyond its dead zone, -1..1: x to the right, y towards the player, so forward is negative. */
export interface AnalogStick {
  stickX: number
  stickY: number
  active: boolean
}

/** Screens in front of the game. Input reaches the bird only while none of them is shown. */
export interface GameStateRecord {
  showInstructions: boolean
  isPaused: boolean
  showGameOver: boolean
}

export type InputDevice = 'keyboard' | 'gamepad'

export function nothingHeld(): HeldControls {
  return {
    pressingSpace: false,
    movingForward: false,
    rotatingLeft: false,
    rotatingRight: false,
    movingBackward: false,
  }
}

const NOTHING = nothingHeld()

export function releaseControls(controls: HeldControls): void {
  Object.assign(controls, NOTHING)
}

const STICK_DEAD_ZONE = 0.2

/** Cuts a stick's dead zone off and stretches the rest to the full -1..1. */
export function normalizeAxis(value: number): number {
  const beyond = Math.abs(value) - STICK_DEAD_ZONE
  return beyond < 0 ? 0 : Math.sign(value) * Math.min(1, beyond / (1 - STICK_DEAD_ZONE))
}

/** Whether a stick brakes. It must be pulled far to begin, and come back some way to end. */
export function holdsBrake(stickY: number, braking: boolean): boolean {
  return stickY > (braking ? 0.42 : 0.55)
}
