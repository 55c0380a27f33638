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

/**
 * Moves the bird up and down within the band around its base height. The autopilot and the keys choose a height, other
 * devices a speed.
 */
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

/** Smooths the vertical input for the camera, which then never jumps and changes sides a little more slowly. */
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
 * Decides how deep a swoop the pilot asks for. Only the strongest vertical input starts one. It builds up slowly, stays
 * while the controls are centred, and ends with any other vertical input.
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

/** Top of the band. A bird that is stuck among buildings may be lifted a little above the highest climb. */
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

/**
 * Whether the device in use sets how fast the bird rises or sinks, as sticks, wheel, mouse and touch buttons do. Keys
 * send the bird to an end of its band instead.
 */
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

/** Factor on the vertical speed: 1, and less over the last 4 units before the end of the band that the bird nears. */
function approachEase(flight: Band, offset: number, direction: number): number {
  const toEnd = direction > 0 ? highestOffset(flight) - offset : offset - lowestOffset(flight)
  return direction === 0 ? 1 : Math.max(0.08, smoothstep(toEnd, 0, 4))
}

type Flow = Pick<
  FlightState,
  'altitudeFeel' | '_mouseHeightOffset' | '_swoopPitch' | '_prevAltProxy' | '_altFlowVel' | '_altFlowPitch'
>

/**
 * Pitches the nose with the change of height, but only in the direction that the pilot steers. A full swoop counts as
 * 45 units of descent.
 */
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
