import { MathUtils } from 'three'
import type { DeviceCalls, DeviceState } from './DeviceState'
import type { HeldControls, InputState } from './heldControls'
import { keyboardIntent } from './keyboard/keyboard'

const { clamp } = MathUtils
const TURN_DEAD_ZONE = 0.12 // offset of the virtual pointer from the centre up to which the bird does not turn, 0..1

type Devices = Pick<
  DeviceState,
  | 'inputState'
  | 'gamepadState'
  | 'touchState'
  | 'mouseControlState'
  | '_pad'
  | '_touch'
  | '_lastInputDevice'
  | '_controlMode'
  | '_invertYAxis'
  | '_invertLookY'
  | '_lookSensitivity'
  | '_mouseTurnEnabled'
  | '_mouseAltitudeEnabled'
  | '_rightStickAltitude'
  | '_mouseScreenPosGlobal'
  | '_scrollAltitudeIntentY'
  | '_keyboardFlightLook'
  | '_keyboardFlightIntentSmoothedY'
  | '_steeringOffset'
  | '_flightLook'
  | '_perchLookDelta'
> &
  Pick<DeviceCalls, 'isTouchControlsEnabled'>

/** Merges the held controls of all devices. */
export function mergeInput(input: Devices): InputState {
  const axis = turnAxis(input)
  return {
    pressingSpace: isHeld(input, 'pressingSpace'),
    movingForward: isHeld(input, 'movingForward'),
    rotatingLeft: isHeld(input, 'rotatingLeft') || axis > 0.01,
    rotatingRight: isHeld(input, 'rotatingRight') || axis < -0.01,
    movingBackward: isHeld(input, 'movingBackward'),
    rotationAxisX: axis,
  }
}

function isHeld(input: Devices, control: keyof HeldControls): boolean {
  return (
    input.inputState[control] ||
    input.gamepadState[control] ||
    input.touchState[control] ||
    input.mouseControlState[control]
  )
}

/** Turn axis of keyboard and mouse, -1..1; positive turns left. The turn keys override the mouse. */
function turnAxis(input: Devices): number {
  const { rotatingLeft, rotatingRight } = input.inputState
  if (rotatingLeft !== rotatingRight) return rotatingLeft ? 1 : -1
  if (!input._mouseTurnEnabled || input.isTouchControlsEnabled() || input._lastInputDevice === 'gamepad') return 0
  const right = fromCentre(input._mouseScreenPosGlobal.x)
  const beyond = Math.abs(right) - TURN_DEAD_ZONE
  return beyond > 0 ? (-Math.sign(right) * beyond) / (1 - TURN_DEAD_ZONE) : 0
}

/** Whether the player steers, and does not only look around or coo. Then the autopilot ends. */
export function isFlownByHand(input: Devices): boolean {
  return (
    isHeld(input, 'movingForward') ||
    isHeld(input, 'movingBackward') ||
    isHeld(input, 'rotatingLeft') ||
    isHeld(input, 'rotatingRight') ||
    Math.abs(input._pad.altitude) > 0.2 ||
    input._keyboardFlightLook.up ||
    input._keyboardFlightLook.down ||
    input._touch.altitude !== 0
  )
}

/**
 * Steering of the device in use, -1..1: x to the right, y down, so a climb is negative. Keys override mouse and wheel.
 */
export function steeringOffset(input: Devices): { x: number; y: number } {
  const offset = input._steeringOffset
  const { x, y } = input._mouseScreenPosGlobal
  const usesMouse = !input.isTouchControlsEnabled() && input._lastInputDevice !== 'gamepad'
  offset.x = usesMouse ? fromCentre(x) : 0
  if (input.isTouchControlsEnabled()) offset.y = input._touch.altitude
  else if (!usesMouse) offset.y = input._pad.altitude
  else if (input._controlMode !== 'keyboard') offset.y = fromCentre(y)
  else if (keyboardIntent(input) !== 0) offset.y = input._keyboardFlightIntentSmoothedY
  else offset.y = clamp(mouseAltitude(input) + input._scrollAltitudeIntentY, -1, 1)
  return offset
}

function mouseAltitude(input: Devices): number {
  return input._mouseAltitudeEnabled ? upright(input, fromCentre(input._mouseScreenPosGlobal.y)) : 0
}

/** How far the player turns the view while the bird flies on, -1..1: x to the right, y down. */
export function flightLook(input: Devices): { x: number; y: number } {
  const offset = input._flightLook
  const { look } = input._pad
  if (input.isTouchControlsEnabled()) {
    offset.x = input._touch.look.x
    offset.y = upright(input, input._touch.look.y)
  } else if (look.active) {
    offset.x = clamp(look.x * input._lookSensitivity, -1, 1)
    // A setting makes the vertical axis of the right stick climb instead.
    offset.y = input._rightStickAltitude ? 0 : upright(input, clamp(look.y * input._lookSensitivity, -1, 1))
  } else if (input._lastInputDevice === 'gamepad') {
    offset.x = offset.y = 0
  } else {
    offset.x = fromCentre(input._mouseScreenPosGlobal.x)
    offset.y = upright(input, fromCentre(input._mouseScreenPosGlobal.y))
  }
  return offset
}

/**
 * How fast the right stick turns the view from a roof. Unlike the view in flight it stops as soon as the stick is
 * released.
 */
export function lookStick(input: Devices): { x: number; y: number } {
  const offset = input._flightLook
  const { look, now } = input._pad
  const speed = look.active ? input._lookSensitivity : 0
  offset.x = now.lookX * speed
  offset.y = upright(input, now.lookY * speed)
  return offset
}

/** Travel of the mouse since the last call: pixels, times the player's sensitivity. */
export function takeLookTravel(input: Devices): { x: number; y: number } {
  const { x, y } = input._perchLookDelta
  input._perchLookDelta.x = input._perchLookDelta.y = 0
  return { x: x * input._lookSensitivity, y: upright(input, y * input._lookSensitivity) }
}

/** Converts a position across the window, 0..1, to an offset from its centre, -1..1. */
function fromCentre(position: number): number {
  return 2 * (position - 0.5)
}

function upright(input: Devices, y: number): number {
  return input._invertLookY ? -y : y
}
