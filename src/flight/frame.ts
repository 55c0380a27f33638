import type { FlightControls, FlightInput } from './controls'

/** What one flight step works out for those after it. Written afresh every frame, left turns positive. */
export interface FlightFrame {
  dt: number // s
  thrusting: boolean
  braking: boolean
  stick: ReturnType<FlightControls['getAnalogInput']> // none while keys, mouse or autopilot steer
  steer: number // what the pilot asks, -1..1
  avoidance: number // what the buildings ask
  turn: number // both, and the wobble of a bird left alone
  turnScale: number // less while braking
  climb: number // 0..1
  verticalIntent: number // -1 climbs, 1 dives
  turnSpeed: number // the speed by which turning is judged
  bankFade: number // 0 at cruising speed and below, 1 from 62 up
  bankFraction: number // of the largest bank, 0..1
  pitch: number // where the nose goes, positive down
  speed: number // flown, with wind and dive
  speedShare: number // of the speed range, 0..1, where the bird wants to be
  diveKey: number // 1 while held, else 0
  pullout: number // what is left of the hard beating after a dive, 1..0
  clap: number // what is left of a wing clap, 1..0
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

/** Takes the controls of this frame; the record is used again every time. */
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
