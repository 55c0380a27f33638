import { MathUtils } from 'three'
import type { DeviceCalls, DeviceState } from '../DeviceState'
import { type GameStateRecord, holdsBrake, releaseControls } from '../heldControls'
import { type LookAround, lookAround } from '../lookAround'
import { centerPointer } from '../mouse/mouse'
import { SteamInputState } from '../steam/SteamInputState'
import { readSteamPad } from '../steam/steamPad'
import { activePad, readBrowserPad } from './browserPad'
import { askSteamPadFamily, padFamily } from './padFamily'
import { detectStickTricks, type StickTricks } from './stickTricks'

type Controller = LookAround &
  StickTricks &
  Pick<
    DeviceState,
    | 'handlers'
    | 'gamepadState'
    | 'isLookingAround'
    | '_steamInputMode'
    | '_gamepadType'
    | '_lastInputDevice'
    | '_mouseDeviceFlipAccum'
    | '_mouseScreenPosGlobal'
    | '_rightStickAltitude'
    | '_invertYAxis'
    | '_lookSensitivity'
  > &
  Pick<DeviceCalls, 'triggerCoo' | 'isPlayBlocked' | 'resetGamepadState' | 'setLookingAround'>

const LOOK_FADE = 0.03 // share of the way back that the view returns per frame when the stick is released
const LOOK_AT_REST = 0.01 // deflection of the view that counts as none
const LOOK_AROUND_SPEED = 2.5 // turn of the view around a braking bird, radians per second

/** Reads the controller and acts on its buttons. Called once a frame, before the flight asks for input. */
export function pollGamepad(input: Controller, game?: GameStateRecord): void {
  if (!readController(input)) {
    input.resetGamepadState()
    return
  }
  const { now, before } = input._pad
  const coos = now.coo && !before.coo
  const lands = now.land && !before.land
  const pauses = now.pause && !before.pause
  // Updated while a menu is open, too: a button that is held through a pause is no new press when play goes on.
  before.coo = now.coo
  before.land = now.land
  before.pause = now.pause

  if (input.isPlayBlocked(game)) {
    input.resetGamepadState()
  } else {
    flyWithPad(input)
    if (coos) input.triggerCoo()
    if (lands) input.handlers.onLand?.()
  }
  if (pauses) input.handlers.onPause?.()
}

/**
 * Reads the controller from Steam Input, if that is chosen and has one, or else from the browser. Returns false when
 * there is nothing to read.
 */
function readController(input: Controller): boolean {
  const pad = input._pad
  if (input._steamInputMode) {
    const steam = SteamInputState.getInstance()
    if (steam.isActive()) {
      pad.steamWasActive = true
      const record = steam.getGameplayState()
      if (record) readSteamPad(record, pad.now)
      return record !== null
    }
    if (pad.steamWasActive) {
      pad.steamWasActive = false
      input.resetGamepadState()
      reportLoss(input)
    }
  }
  const browserPad = activePad(pad)
  if (browserPad) readBrowserPad(browserPad, pad.now)
  return browserPad !== null
}

function flyWithPad(input: Controller): void {
  const pad = input._pad
  const { now, stick, look } = pad
  const time = performance.now()

  stick.stickX = now.stickX
  stick.stickY = now.stickY
  stick.active = now.stickX !== 0 || now.stickY !== 0 || now.turnLeft || now.turnRight

  const wasLooking = look.active
  smoothLook(input)
  if (wasLooking && !look.active && now.id) centerPointer(input) // Steam Input may move the mouse with the same stick

  if (stick.active || now.lookX !== 0 || now.lookY !== 0 || now.pressed) {
    input._lastInputDevice = 'gamepad'
    input._mouseDeviceFlipAccum = 0
    if (now.id) input._gamepadType = padFamily(now.id)
    else askSteamPadFamily(input)
  }

  const byLook = input._rightStickAltitude ? now.lookY : 0
  const altitude = Math.max(now.descend, byLook) - Math.max(now.climb, -byLook)
  pad.altitude = MathUtils.clamp(input._invertYAxis ? -altitude : altitude, -1, 1)

  const braking = holdsBrake(now.stickY, pad.braking)
  if (braking !== pad.braking) input.setLookingAround(braking)
  pad.braking = braking

  const held = input.gamepadState
  held.pressingSpace = now.coo
  held.rotatingLeft = now.stickX < 0 || now.turnLeft
  held.rotatingRight = now.stickX > 0 || now.turnRight
  held.movingForward = now.stickY < 0
  held.movingBackward = braking

  detectStickTricks(input, now.stickX, -now.stickY, time)
  lookAroundWithPad(input, time)
}

/** Turns the view in flight with the right stick at once, and back slowly when the stick is released. */
function smoothLook(input: Controller): void {
  const { now, look } = input._pad
  const deflected = now.lookX !== 0 || now.lookY !== 0
  const rate = deflected ? 1 : LOOK_FADE
  look.x += (now.lookX - look.x) * rate
  look.y += (now.lookY - look.y) * rate
  if (!deflected && Math.abs(look.x) < LOOK_AT_REST) look.x = 0
  if (!deflected && Math.abs(look.y) < LOOK_AT_REST) look.y = 0
  look.active = look.x !== 0 || look.y !== 0
}

function lookAroundWithPad(input: Controller, time: number): void {
  const pad = input._pad
  const dt = pad.lookedAroundAt === null ? 1 / 60 : Math.min(0.1, (time - pad.lookedAroundAt) / 1000)
  pad.lookedAroundAt = time
  if (!input.isLookingAround) return
  const turn = LOOK_AROUND_SPEED * input._lookSensitivity * dt
  lookAround(input, pad.now.lookX * turn, pad.now.lookY * turn)
}

/** Treats everything on the controller as released. The previous state of its buttons and the times of flicks stay. */
export function releasePad(input: Controller): void {
  const pad = input._pad
  if (pad.braking) input.setLookingAround(false)
  releaseControls(input.gamepadState)
  pad.braking = false
  pad.stick.stickX = pad.stick.stickY = 0
  pad.look.x = pad.look.y = 0
  pad.stick.active = pad.look.active = false
  pad.altitude = 0
  pad.rollArmed = pad.clapArmed = true
  pad.rollFlick = 0
}

export function unplugPad(input: Controller, { index }: Gamepad): void {
  const pad = input._pad
  if (index === pad.index) {
    pad.index = null
    pad.before.coo = pad.before.land = pad.before.pause = false
    input.resetGamepadState()
  }
  if (!activePad(pad)) reportLoss(input)
}

function reportLoss(input: Controller): void {
  if (input._lastInputDevice === 'gamepad') input.handlers.onControllerDisconnected?.()
}
