import type { FlightControls, FlightInput } from './controls'

/** Values that each step of a frame passes on to the steps after it. Left turns are positive. */
export interface FlightFrame {
  dt: number // duration of the frame, s
  thrusting: boolean
  braking: boolean
  stick: ReturnType<FlightControls['getAnalogInput']> // null while it is centred
  steer: number // steering of the pilot, -1..1
  avoidance: number // steering away from buildings, -0.9..0.9
  turn: number // steering, avoidance and idle wobble together, -1..1
  turnScale: number // factor on turns: 1, and less while braking
  climb: number // how much the pilot climbs, 0..1
  verticalIntent: number // vertical input: -1 climbs, 1 dives
  turnSpeed: number // speed that decides how tightly the bird turns
  bankFade: number // 0 up to cruising speed, 1 from speed 62 on
  bankFraction: number // bank as a share of the largest one, 0..1
  pitch: number // pitch that the bird approaches; nose down is positive
  speed: number // speed of the bird with wind and dive
  speedShare: number // place of the target speed in the speed range, 0..1
  diveKey: number // 1 while a key dives the bird, else 0
  pullout: number // remaining share of the hard beating after a dive, 1..0
  clap: number // remaining share of a wing clap, 1..0
}

export function newFrame(): FlightFrame {
  return {
    dt: 0,
    thrusting: false,
    braking: false,
    stick: null,
    steer: 0,
    avoidance: 0,
    turn: 0,
    turnScale: 1,
    climb: 0,
    verticalIntent: 0,
    turnSpeed: 0,
    bankFade: 0,
    bankFraction: 0,
    pitch: 0,
    speed: 0,
    speedShare: 0,
    diveKey: 0,
    pullout: 0,
    clap: 0,
  }
}

/** Writes the controls of this frame into the record, which every frame reuses. */
export function beginFrame(frame: FlightFrame, input: FlightInput, controls: FlightControls | null, dt: number): void {
  const stick = controls?.getAnalogInput() ?? null
  frame.dt = dt
  frame.thrusting = input.movingForward
  frame.braking = input.movingBackward
  frame.stick = stick?.active && (stick.stickX !== 0 || stick.stickY !== 0) ? stick : null
  frame.steer = steerOf(input)
}

function steerOf({ rotationAxisX = 0, rotatingLeft, rotatingRight }: FlightInput): number {
  if (Math.abs(rotationAxisX) > 0.001) return Math.min(1, Math.max(-1, rotationAxisX))
  if (rotatingLeft) return 1
  return rotatingRight ? -1 : 0
}
