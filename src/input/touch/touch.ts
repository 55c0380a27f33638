import { MathUtils } from 'three'
import type { DeviceCalls, DeviceState } from '../DeviceState'
import { holdsBrake, normalizeAxis, releaseControls } from '../heldControls'

const { clamp } = MathUtils
const SWIPE_PX = 180 // travel of a finger that turns the view fully, at a sensitivity of 1
const JOYSTICK_FLAG = 0.15 // deflection from which the joystick counts as held in a direction

type Touchscreen = Pick<DeviceState, '_touch' | 'touchState' | '_lookSensitivity'> &
  Pick<DeviceCalls, 'updateTouchState' | 'isPlayBlocked'>

export function moveJoystick(input: Touchscreen, x: number, y: number): void {
  const { stick } = input._touch
  stick.stickX = normalizeAxis(x)
  stick.stickY = normalizeAxis(y)
  stick.active = stick.stickX !== 0 || stick.stickY !== 0
  input.updateTouchState()
}

export function flyWithJoystick(input: Touchscreen): void {
  const { stickX, stickY } = input._touch.stick
  const held = input.touchState
  held.rotatingLeft = stickX < -JOYSTICK_FLAG
  held.rotatingRight = stickX > JOYSTICK_FLAG
  held.movingForward = stickY < -JOYSTICK_FLAG
  held.movingBackward = holdsBrake(stickY, held.movingBackward)
}

export function beginSwipe(input: Touchscreen, event: TouchEvent): void {
  if (input.isPlayBlocked()) return
  event.preventDefault()
  const touch = event.changedTouches[0]
  if (input._touch.swipe || !touch) return
  input._touch.swipe = { finger: touch.identifier, x: touch.clientX, y: touch.clientY }
}

/** Turns the view by the distance of the finger from where it touched the screen first. */
export function moveSwipe(input: Touchscreen, event: TouchEvent): void {
  if (input.isPlayBlocked()) return
  event.preventDefault()
  const { swipe, look } = input._touch
  const touch = swipe && fingerOf(event, swipe.finger)
  if (!touch) return
  const span = SWIPE_PX / input._lookSensitivity
  look.x = clamp((touch.clientX - swipe.x) / span, -1, 1)
  look.y = clamp((touch.clientY - swipe.y) / span, -1, 1)
}

export function endSwipe(input: Touchscreen, event: TouchEvent): void {
  const { swipe } = input._touch
  const blocked = input.isPlayBlocked()
  if (blocked || (swipe && fingerOf(event, swipe.finger))) dropSwipe(input)
  if (!blocked) event.preventDefault()
}

function fingerOf(event: TouchEvent, finger: number): Touch | undefined {
  return Array.from(event.changedTouches).find((touch) => touch.identifier === finger)
}

function dropSwipe(input: Touchscreen): void {
  const { look } = input._touch
  input._touch.swipe = null
  look.x = look.y = 0
}

export function liftFingers(input: Touchscreen): void {
  const { stick } = input._touch
  releaseControls(input.touchState)
  stick.stickX = stick.stickY = input._touch.altitude = 0
  stick.active = false
  dropSwipe(input)
}
