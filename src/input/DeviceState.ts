import type { Camera, Scene } from 'three'
import { type GamepadType, PadState } from './gamepad/padState'
import { type GameStateRecord, type InputDevice, nothingHeld } from './heldControls'
import { DEFAULT_KEY_BINDINGS, type KeyAction, type KeyBindings } from './keyboard/keyBindings'
import { DEFAULT_LOOK_AROUND_LIMITS, type LookLimits } from './lookAround'
import type { MicCooListener } from './microphone/MicCooListener'
import type { PickupSource } from './mouse/pickupPicking'
import { TouchControls } from './touch/TouchControls'

/** What the game does on a press. An empty slot makes its action do nothing. */
export interface InputHandlers {
  /** False when the game refuses the coo. */
  onCoo: (() => unknown) | null
  onPause: (() => void) | null
  onResume: (() => void) | null
  onToggleAutoplay: (() => void) | null
  onToggleLabels: (() => void) | null
  onToggleUI: (() => void) | null
  onLand: (() => void) | null
  onControllerDisconnected: (() => void) | null
}

/** What a device asks of the input as a whole. The game may replace these while it runs, and tests listen in. */
export interface DeviceCalls {
  triggerCoo(): boolean
  setLookingAround(looking: boolean): void
  isPlayBlocked(game?: GameStateRecord): boolean
  isTouchControlsEnabled(): boolean
  isRightStickActive(): boolean
  resetGamepadState(): void
  updateTouchState(): void
}

/** All that the devices remember, and the player's settings for them. Times are milliseconds. */
export class DeviceState {
  readonly handlers: InputHandlers = {
    onCoo: null,
    onPause: null,
    onResume: null,
    onToggleAutoplay: null,
    onToggleLabels: null,
    onToggleUI: null,
    onLand: null,
    onControllerDisconnected: null,
  }
  _gameStateGetter: (() => GameStateRecord) | null = null
  _lastInputDevice: InputDevice = 'keyboard'

  // What each device holds down.
  readonly inputState = nothingHeld() // the keyboard
  readonly gamepadState = nothingHeld()
  readonly touchState = nothingHeld()
  readonly mouseControlState = nothingHeld()

  // The player's settings.
  _controlMode = 'keyboard'
  _keyBindings: KeyBindings = DEFAULT_KEY_BINDINGS
  _invertYAxis = false
  _invertLookY = false
  _mouseAltitudeEnabled = false
  _mouseTurnEnabled = false
  _rightStickAltitude = false
  _lookSensitivity = 1 // a factor
  _steamInputMode = false

  // Keys that are down, and the taps of which two make a trick.
  _keyToAction = new Map<string, KeyAction>() // by key code; `bindKeys` fills it
  readonly _heldCodes = new Set<string>()
  readonly _keyboardFlightLook = { up: false, down: false }
  _keyboardFlightIntentSmoothedY = 0 // -1 climbs, 1 descends
  _keyboardFlightIntentLastMs: number | null = null
  _doubleTapWindowMs = 280
  _tapMaxHoldMs = 130
  _tapMaxGapMs = 130
  _lastForwardTapMs = 0
  _leftPressStartMs = 0
  _rightPressStartMs = 0
  _leftTapReleaseMs = 0
  _rightTapReleaseMs = 0

  // Tricks asked for by taps or flicks: -1 rolls left, 1 right.
  _rollRequest = 0
  _clapRequest = false

  // Mouse and wheel. The virtual pointer goes from 0 to 1 across the window.
  readonly _mouseScreenPosGlobal = { x: 0.5, y: 0.5 }
  _keyboardTrackpadLastMoveMs = 0
  _mouseDeviceFlipAccum = 0 // px
  _flightLookIdleLast: number | null = null
  readonly _perchLookDelta = { x: 0, y: 0 } // px
  _clickTimer: ReturnType<typeof setTimeout> | undefined
  _scrollAltitudeBudgetSec = 0 // seconds of full descent, or of climb below 0
  _scrollAltitudeIntentY = 0 // -1 climbs, 1 descends
  _scrollIntentLastMs = 0
  camera: Camera | null = null
  scene: Scene | null = null
  pickupManager: PickupSource | null = null

  // The view of a braking bird, radians.
  isLookingAround = false
  readonly lookOffset = { x: 0, y: 0 }
  readonly lookAroundLimits: LookLimits = { ...DEFAULT_LOOK_AROUND_LIMITS }

  readonly _pad = new PadState()
  _gamepadType: GamepadType = 'generic'
  readonly _touch = new TouchControls()
  _mic: MicCooListener | null = null

  // Handed out again at every call.
  readonly _steeringOffset = { x: 0, y: 0 }
  readonly _flightLook = { x: 0, y: 0 }
}
