import { MathUtils } from 'three'
import type { FlightControls } from '../controls'
import type { FlightState } from '../FlightState'
import type { FlightFrame } from '../frame'

const { clamp, lerp, smoothstep } = MathUtils

type Controls = Pick<FlightState, 'inputHandler' | 'altitudeConfig'>

export function readClimb({ inputHandler, altitudeConfig }: Controls, frame: FlightFrame): void {
  frame.climb = 0
  if (!inputHandler) return
  const up = -inputHandler.getMouseScreenOffset().y - altitudeConfig.heightDeadzone
  frame.climb = clamp(up / (1 - altitudeConfig.heightDeadzone), 0, 1)
  if (inputHandler.getKeyboardFlightIntentY() < 0) frame.climb = 1
}

type Band = Controls &
  Pick<
    FlightState,
    | 'altitudeFeel'
    | 'avoidanceConfig'
    | '_autoplayAltitudeIntent'
    | '_avoidanceClimbAssist'
    | '_mouseHeightOffset'
    | '_smoothedAltitudeIntentY'
  >

/** Climbs and dives within the band around the base height: the autopilot to a height, the player by key or by rate. */
export function moveInBand(flight: Band, frame: FlightFrame): void {
  const { inputHandler, _autoplayAltitudeIntent: autopilot } = flight
  frame.verticalIntent = 0
  if (autopilot !== null) {
    frame.verticalIntent = clamp(autopilot, -1, 1)
    approach(flight, offsetFor(flight, frame.verticalIntent), 4, frame.dt)
  } else if (inputHandler) {
    const keyHeld = isKeyHeld(inputHandler)
    const intent = verticalIntent(inputHandler, flight.altitudeConfig, keyHeld)
    frame.verticalIntent = intent
    if (steersByRate(inputHandler)) {
      driftInBand(flight, inputHandler, intent, frame.dt)
    } else {
      const base = keyHeld ? offsetFor(flight, intent) : flight._mouseHeightOffset
      const settling = !keyHeld || Math.abs(intent) < 0.01
      approach(flight, base + flight._avoidanceClimbAssist, settling ? 4.5 : 4, frame.dt)
    }
  }
  frame.climb = Math.max(frame.climb, clamp(-frame.verticalIntent, 0, 1))
}

/** For the camera: no jumps, and a little slower through the middle. */
export function smoothIntent(
  flight: Pick<FlightState, '_smoothedAltitudeIntentY'>,
  { verticalIntent: intent, dt }: FlightFrame,
): void {
  const current = flight._smoothedAltitudeIntentY
  const reversing = intent * current < 0
  const rate = reversing ? 3.8 : Math.abs(intent) > Math.abs(current) ? 7.2 : 5.6
  const most = (reversing ? 2.8 : 4.2) * dt
  const change = (intent - current) * Math.min(1, dt * rate)
  flight._smoothedAltitudeIntentY += clamp(change, -most, most)
}

type Swoop = Controls & Pick<FlightState, '_autoplayAltitudeIntent' | '_swoopPitch'>

/**
 * Only the outer end of a dive asks for a swoop. It builds up slowly and stays when the controls come back to the
 * middle; any other vertical input lets it go.
 */
export function askForSwoop(flight: Swoop, dt: number): void {
  const { inputHandler, altitudeConfig, _swoopPitch: swoop } = flight
  let target = 0
  if (inputHandler) {
    const { y } = inputHandler.getMouseScreenOffset()
    const edge = Math.max(0.6, altitudeConfig.pigeonDescentInputMax - 0.1)
    if (y > edge) target = Math.sin((((y - edge) / (1 - edge)) ** 0.88 * Math.PI) / 2)
    const centred = Math.abs(y) <= altitudeConfig.heightDeadzone + 0.02
    const holding = centred && !isKeyHeld(inputHandler) && flight._autoplayAltitudeIntent === null
    if (holding) target = Math.max(target, swoop)
  }
  const rate = target > swoop ? 0.07 + 0.24 * target : 0.07 + 0.18 * swoop
  flight._swoopPitch += (target - swoop) * Math.min(1, dt * rate)
  if (target < 0.01 && flight._swoopPitch < 0.005) flight._swoopPitch = 0
}

type Ends = Pick<FlightState, 'altitudeConfig' | 'avoidanceConfig'>

export function clampToBand(flight: Ends, offset: number): number {
  return clamp(offset, lowestOffset(flight), highestOffset(flight))
}

function lowestOffset({ altitudeConfig }: Ends): number {
  return -altitudeConfig.maxDescentOffset
}

/** Blocked by buildings, the bird may rise a little higher than it climbs. */
function highestOffset({ altitudeConfig, avoidanceConfig }: Ends): number {
  return altitudeConfig.maxAscentOffset + avoidanceConfig.fallbackClimbStrength
}

function isKeyHeld(controls: FlightControls): boolean {
  return Math.abs(controls.getKeyboardFlightIntentY()) > 0.01
}

function verticalIntent(controls: FlightControls, config: Band['altitudeConfig'], keyHeld: boolean): number {
  const { y } = controls.getMouseScreenOffset()
  const { heightDeadzone: deadzone, pigeonDescentInputMax } = config
  if (keyHeld) return y
  if (Math.abs(y) < deadzone) return 0
  return y > 0 ? Math.min(1, (y - deadzone) / (pigeonDescentInputMax - deadzone)) : (y + deadzone) / (1 - deadzone)
}

/** Keys send the bird to an end of its band; sticks, wheel, mouse and touch buttons set how fast it rises or sinks. */
function steersByRate(controls: FlightControls): boolean {
  return (
    controls.getLastInputDevice() === 'gamepad' ||
    controls.isTouchControlsEnabled() ||
    controls.isMouseAltitudeEnabled() ||
    controls.getScrollAltitudeIntentY() !== 0
  )
}

function driftInBand(flight: Band, controls: FlightControls, intent: number, dt: number): void {
  const { altitudeConfig, altitudeFeel, _avoidanceClimbAssist: assist } = flight
  const onGamepad = controls.getLastInputDevice() === 'gamepad'
  let offset = flight._mouseHeightOffset
  if (onGamepad ? controls.isGamepadAltitudeActive() : Math.abs(intent) > 0.001) {
    const rate = -intent * 4 * altitudeFeel.rateScale
    offset += rate * approachEase(flight, offset, rate) * dt
  }
  const lifted = assist - altitudeConfig.maxDescentOffset
  if (assist > 0.001 && offset < lifted) offset = Math.min(offset + 4 * dt, lifted)
  flight._mouseHeightOffset = clampToBand(flight, offset)
}

function offsetFor({ altitudeConfig }: Controls, intent: number): number {
  return -intent * (intent >= 0 ? altitudeConfig.maxDescentOffset : altitudeConfig.maxAscentOffset)
}

function approach(flight: Band, wish: number, rate: number, dt: number): void {
  const target = clampToBand(flight, wish)
  const gap = target - flight._mouseHeightOffset
  const step = rate * flight.altitudeFeel.rateScale * approachEase(flight, flight._mouseHeightOffset, gap) * dt
  flight._mouseHeightOffset = Math.abs(gap) <= step ? target : flight._mouseHeightOffset + Math.sign(gap) * step
}

/** Slows down over the last 4 units before the end of the band towards which the bird moves. */
function approachEase(flight: Band, offset: number, direction: number): number {
  const toEnd = direction > 0 ? highestOffset(flight) - offset : offset - lowestOffset(flight)
  return direction === 0 ? 1 : Math.max(0.08, smoothstep(toEnd, 0, 4))
}

type Flow = Pick<
  FlightState,
  'altitudeFeel' | '_mouseHeightOffset' | '_swoopPitch' | '_prevAltProxy' | '_altFlowVel' | '_altFlowPitch'
>

/** The nose follows the change of height, but only the way the pilot asks for. A swoop counts as 45 units of descent. */
export function pitchWithFlow(flight: Flow, { dt, verticalIntent }: FlightFrame): void {
  const { pitchSmooth, pitchFlowGain, pitchMaxUpDeg, pitchMaxDownDeg } = flight.altitudeFeel
  const height = flight._mouseHeightOffset - 45 * flight._swoopPitch
  const rate = (height - flight._prevAltProxy) / Math.max(dt, 0.001)
  flight._prevAltProxy = height
  flight._altFlowVel = lerp(flight._altFlowVel, rate, Math.min(1, dt * pitchSmooth))
  const pitch = -flight._altFlowVel * pitchFlowGain
  const wanted = clamp(pitch >= 0 ? verticalIntent : -verticalIntent, 0, 1)
  flight._altFlowPitch = clamp(pitch * wanted, -MathUtils.degToRad(pitchMaxUpDeg), MathUtils.degToRad(pitchMaxDownDeg))
}
