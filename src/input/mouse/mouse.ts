import { MathUtils } from 'three'
import type { DeviceCalls, DeviceState } from '../DeviceState'
import { type LookAround, lookAround } from '../lookAround'
import { collectPickupAt } from './pickupPicking'

const { clamp } = MathUtils

type Mouse = LookAround &
  Pick<
    DeviceState,
    | '_mouseScreenPosGlobal'
    | '_keyboardTrackpadLastMoveMs'
    | '_mouseDeviceFlipAccum'
    | '_flightLookIdleLast'
    | '_perchLookDelta'
    | '_clickTimer'
    | '_lookSensitivity'
    | '_lastInputDevice'
    | 'isLookingAround'
    | 'inputState'
    | 'mouseControlState'
    | 'camera'
    | 'pickupManager'
  > &
  Pick<DeviceCalls, 'triggerCoo' | 'isTouchControlsEnabled' | 'isRightStickActive'>

const HAND_BACK_PX = 15 // travel of the mouse that takes control back from a gamepad
const HAND_BACK_PAUSE_MS = 400 // how long the mouse must stand still for its travel to count from 0 again
const FREE_POINTER_STEP_PX = 100 // longest step while the pointer is not locked: it jumps when it enters the window
const LOOK_AROUND_PER_PX = 0.003 // turn of the view around a braking bird, radians per pixel
const REST_MS = 320 // how long the mouse must stand still for the virtual pointer to return to the centre
const RETURN_RATE = 1.5 // rate at which the virtual pointer returns, per second
const CLICK_COO_MS = 150 // how long a click counts as a held coo key

/** Moves the virtual pointer with the mouse, even while a menu is open. */
export function moveMouse(input: Mouse, event: MouseEvent): void {
  const now = performance.now()
  const pause = now - input._keyboardTrackpadLastMoveMs
  input._keyboardTrackpadLastMoveMs = now
  const locked = document.pointerLockElement !== null
  const { movementX: right, movementY: down } = event

  const moved = !locked || right !== 0 || down !== 0
  if (moved && !input.isTouchControlsEnabled()) takeControlBack(input, Math.abs(right) + Math.abs(down), pause)

  const reach = locked ? Number.POSITIVE_INFINITY : FREE_POINTER_STEP_PX
  const pointer = input._mouseScreenPosGlobal
  const sensitivity = input._lookSensitivity
  pointer.x = clamp(pointer.x + (clamp(right, -reach, reach) * sensitivity) / window.innerWidth, 0, 1)
  pointer.y = clamp(pointer.y + (clamp(down, -reach, reach) * sensitivity) / window.innerHeight, 0, 1)

  input._perchLookDelta.x += right
  input._perchLookDelta.y += down

  if (!input.isLookingAround) return
  const perPixel = LOOK_AROUND_PER_PX * sensitivity
  lookAround(input, right * perPixel, down * perPixel)
}

/**
 * Makes the mouse the device in use. A gamepad is only replaced after some travel, so that a nudged table does not take
 * the control from it.
 */
function takeControlBack(input: Mouse, travel: number, pause: number): void {
  if (input._lastInputDevice === 'gamepad') {
    if (pause > HAND_BACK_PAUSE_MS) input._mouseDeviceFlipAccum = 0
    input._mouseDeviceFlipAccum += travel
    if (input._mouseDeviceFlipAccum <= HAND_BACK_PX) return
    input._mouseDeviceFlipAccum = 0
    centerPointer(input)
  }
  input._lastInputDevice = 'keyboard'
}

export function centerPointer(input: Pick<DeviceState, '_mouseScreenPosGlobal'>): void {
  input._mouseScreenPosGlobal.x = input._mouseScreenPosGlobal.y = 0.5
}

/** Moves the virtual pointer back to the centre while the mouse rests. Called once a frame. */
export function returnPointer(input: Mouse): void {
  if (input.isTouchControlsEnabled() || input.isRightStickActive() || input._lastInputDevice === 'gamepad') return
  const now = performance.now()
  const dt = Math.min(0.05, (now - (input._flightLookIdleLast ?? now)) / 1000)
  input._flightLookIdleLast = now
  if (now - input._keyboardTrackpadLastMoveMs < REST_MS) return
  const part = 1 - Math.exp(-RETURN_RATE * dt)
  const pointer = input._mouseScreenPosGlobal
  pointer.x += (0.5 - pointer.x) * part
  pointer.y += (0.5 - pointer.y) * part
}

/** Handles a click, which coos and collects the seeds under the cursor. */
export function clickMouse(input: Mouse, event: MouseEvent): void {
  if (event.detail === 0) return // not a click of the mouse: a key has pressed a button
  if (!input.isTouchControlsEnabled()) input._lastInputDevice = 'keyboard'
  const mouse = input.mouseControlState
  if (!input.inputState.pressingSpace && !mouse.pressingSpace) {
    mouse.pressingSpace = true
    input.triggerCoo()
    input._clickTimer = setTimeout(() => {
      mouse.pressingSpace = false
    }, CLICK_COO_MS)
  }
  if (input.camera && input.pickupManager) collectPickupAt(event, input.camera, input.pickupManager)
}
