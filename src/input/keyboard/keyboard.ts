import type { DeviceCalls, DeviceState } from '../DeviceState'
import { type GameStateRecord, type HeldControls, releaseControls } from '../heldControls'
import { isForControl } from './focusedControl'
import { effectiveKeyBindings, type KeyAction, type KeyBindings, REBINDABLE_ACTIONS } from './keyBindings'

type Keyboard = Pick<
  DeviceState,
  | 'handlers'
  | 'inputState'
  | '_lastInputDevice'
  | '_controlMode'
  | '_invertYAxis'
  | '_keyBindings'
  | '_keyToAction'
  | '_heldCodes'
  | '_keyboardFlightLook'
  | '_keyboardFlightIntentSmoothedY'
  | '_keyboardFlightIntentLastMs'
  | '_rollRequest'
  | '_clapRequest'
  | '_doubleTapWindowMs'
  | '_tapMaxHoldMs'
  | '_tapMaxGapMs'
  | '_lastForwardTapMs'
  | '_leftPressStartMs'
  | '_leftTapReleaseMs'
  | '_rightPressStartMs'
  | '_rightTapReleaseMs'
> &
  Pick<DeviceCalls, 'triggerCoo' | 'setLookingAround'>

/** The flag that is set while a key of an action is held. */
const HELD_FLAGS: Partial<Record<KeyAction, keyof HeldControls>> = {
  coo: 'pressingSpace',
  forward: 'movingForward',
  backward: 'movingBackward',
  turnLeft: 'rotatingLeft',
  turnRight: 'rotatingRight',
}

export function pressKey(input: Keyboard, event: KeyboardEvent): void {
  const action = input._keyToAction.get(event.code)
  if (!action || isForControl(event)) return
  event.preventDefault()
  input._lastInputDevice = 'keyboard'
  const isFirst = !isHeld(input, action)
  input._heldCodes.add(event.code)

  const { handlers } = input
  switch (action) {
    case 'coo':
      followKeys(input, action)
      if (isFirst) input.triggerCoo()
      break
    case 'land':
      if (!event.repeat) handlers.onLand?.()
      break
    case 'pause':
      if (!event.repeat) handlers.onPause?.()
      break
    case 'toggleUI':
      if (!event.repeat) handlers.onToggleUI?.()
      break
    case 'toggleAutoplay':
      handlers.onToggleAutoplay?.()
      break
    case 'toggleLabels':
      handlers.onToggleLabels?.()
      break
    default:
      if (input._controlMode !== 'keyboard') break
      followKeys(input, action)
      if (isFirst && !event.repeat) beginTap(input, action)
  }
}

/** Handles a key while the game is paused or over, when only a few actions work. Before play has begun none does. */
export function pressKeyOutsidePlay(input: Keyboard, event: KeyboardEvent, game: GameStateRecord): void {
  if (game.showInstructions || isForControl(event)) return
  const { handlers } = input
  const action = input._keyToAction.get(event.code)
  if (action === 'pause' && !event.repeat && !game.showGameOver) handlers.onPause?.()
  if (action === 'toggleAutoplay') handlers.onToggleAutoplay?.()
  if (action === 'toggleLabels') handlers.onToggleLabels?.()
}

export function releaseKey(input: Keyboard, event: KeyboardEvent): void {
  input._heldCodes.delete(event.code) // even if the key has lost its action while it was down
  const action = input._keyToAction.get(event.code)
  if (!action) return
  if (!isForControl(event)) event.preventDefault()
  if (action !== 'coo' && input._controlMode !== 'keyboard') return
  followKeys(input, action)
  if (!isHeld(input, action)) endTap(input, action)
}

export function bindKeys(input: Keyboard, own: Partial<KeyBindings> | null | undefined): void {
  input._keyBindings = effectiveKeyBindings(own)
  input._keyToAction = keysToActions(input._keyBindings)
  for (const action of REBINDABLE_ACTIONS) followKeys(input, action)
}

export function keysToActions(bindings: KeyBindings): Map<string, KeyAction> {
  const actions = new Map<string, KeyAction>()
  for (const action of Object.keys(bindings) as KeyAction[]) {
    for (const code of bindings[action]) actions.set(code, action)
  }
  return actions
}

function isHeld(input: Keyboard, action: KeyAction): boolean {
  return input._keyBindings[action].some((code) => input._heldCodes.has(code))
}

function followKeys(input: Keyboard, action: KeyAction): void {
  const held = isHeld(input, action)
  const flag = HELD_FLAGS[action]
  if (flag) input.inputState[flag] = held
  if (action === 'backward') input.setLookingAround(held)
  if (action === 'climb') input._keyboardFlightLook.up = held
  if (action === 'descend') input._keyboardFlightLook.down = held
}

/** For each turn key, the side of the roll that two taps request, and the fields that hold the times of its taps. */
const TURN_TAPS = {
  turnLeft: { roll: -1, pressedAt: '_leftPressStartMs', tappedAt: '_leftTapReleaseMs' },
  turnRight: { roll: 1, pressedAt: '_rightPressStartMs', tappedAt: '_rightTapReleaseMs' },
} as const

/**
 * Notes when a key was pressed, and requests tricks: a barrel roll after two short taps of a turn key, a wing clap
 * after two quick presses of the forward key.
 */
function beginTap(input: Keyboard, action: KeyAction): void {
  const now = performance.now()
  if (action === 'turnLeft' || action === 'turnRight') {
    const { roll, pressedAt, tappedAt } = TURN_TAPS[action]
    if (input[tappedAt] > 0 && now - input[tappedAt] <= input._tapMaxGapMs) input._rollRequest = roll
    input[tappedAt] = 0
    input[pressedAt] = now
  } else if (action === 'forward') {
    if (now - input._lastForwardTapMs < input._doubleTapWindowMs) input._clapRequest = true
    input._lastForwardTapMs = now
  }
}

function endTap(input: Keyboard, action: KeyAction): void {
  if (action !== 'turnLeft' && action !== 'turnRight') return
  const now = performance.now()
  const { pressedAt, tappedAt } = TURN_TAPS[action]
  const wasShort = input[pressedAt] > 0 && now - input[pressedAt] <= input._tapMaxHoldMs
  input[tappedAt] = wasShort ? now : 0
  input[pressedAt] = 0
}

/** Vertical input of the keys: -1 climbs, 1 descends. */
export function keyboardIntent(
  input: Pick<DeviceState, '_controlMode' | '_invertYAxis' | '_keyboardFlightLook'>,
): number {
  const { up, down } = input._keyboardFlightLook
  if (input._controlMode !== 'keyboard' || up === down) return 0
  const intent = up ? -1 : 1
  return input._invertYAxis ? -intent : intent
}

/** Smooths the vertical input of the keys over a few hundredths of a second. Called once a frame. */
export function smoothKeyboardIntent(input: Keyboard): void {
  if (input._controlMode !== 'keyboard') return
  const now = performance.now()
  const dt = Math.min(0.05, (now - (input._keyboardFlightIntentLastMs ?? now)) / 1000)
  input._keyboardFlightIntentLastMs = now
  const target = keyboardIntent(input)
  const from = input._keyboardFlightIntentSmoothedY
  const rate = target * from < 0 ? 50 : Math.abs(target) > Math.abs(from) ? 80 : 60 // per second
  const smoothed = from + (target - from) * (1 - Math.exp(-rate * dt))
  input._keyboardFlightIntentSmoothedY = Math.abs(smoothed) < 0.001 ? 0 : smoothed
}

/** Treats every key as released and drops unfinished taps. */
export function releaseAllKeys(input: Keyboard): void {
  input._heldCodes.clear()
  releaseControls(input.inputState)
  input.setLookingAround(false)
  input._keyboardFlightLook.up = input._keyboardFlightLook.down = false
  input._keyboardFlightIntentSmoothedY = 0
  input._leftPressStartMs = input._leftTapReleaseMs = 0
  input._rightPressStartMs = input._rightTapReleaseMs = 0
}
