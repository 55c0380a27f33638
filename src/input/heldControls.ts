/** What one device asks of the bird for as long as it is held. */
export interface HeldControls {
  pressingSpace: boolean // coo
  movingForward: boolean
  rotatingLeft: boolean
  rotatingRight: boolean
  movingBackward: boolean // brake
}

export interface InputState extends HeldControls {
  /** -1..1, positive turns left. */
  rotationAxisX: number
}

/** A stick past its dead zone, -1..1: x to the right, y towards the player, so forward is negative. */
export interface AnalogStick {
  stickX: number
  stickY: number
  active: boolean
}

/** Play takes input only while none of these is up. */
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

export function letGo(controls: HeldControls): void {
  Object.assign(controls, NOTHING)
}

const STICK_DEAD_ZONE = 0.2

/** Cuts a stick's dead zone off and stretches the rest to the full -1..1. */
export function normalizeAxis(value: number): number {
  const beyond = Math.abs(value) - STICK_DEAD_ZONE
  return beyond < 0 ? 0 : Math.sign(value) * Math.min(1, beyond / (1 - STICK_DEAD_ZONE))
}

/** A stick pulled far brakes, and goes on braking until it has come back some way. */
export function holdsBrake(stickY: number, braking: boolean): boolean {
  return stickY > (braking ? 0.42 : 0.55)
}
