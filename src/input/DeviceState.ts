import type { Camera, Scene } from 'three'
import { type GamepadType, PadState } from './gamepad/padState'
import { type GameStateRecord, type InputDevice, nothingHeld } from './heldControls'
import { DEFAULT_KEY_BINDINGS, type KeyAction, type KeyBindings } from './keyboard/keyBindings'
import { DEFAULT_LOOK_AROUND_LIMITS, type LookLimits } from './lookAround'
import type { MicCooListener } from './microphone/MicCooListener'
import type { PickupSource } from './mouse/pickupPicking'
import { TouchControls } from './touch/TouchControls'

/** What the game does when the key or button of an action is pressed. An action without a handler does nothing. */
export interface InputHandlers {
  /** Makes the bird coo. Returns false when the game refuses. */
  onCoo: (() => unknown) | null
  onPause: (() => void) | null
  onResume: (() => void) | null
  onToggleAutoplay: (() => void) | null
  onToggleLabels: (() => void) | null
  onToggleUI: (() => void) | null
  onLand: (() => void) | null
  onControllerDisconnected: (() => void) | null
}

/** Methods of the input handler that the code of single devices calls. They may be replaced while the game runs. */
export interface DeviceCalls {
  triggerCoo(): boolean
  setLookingAround(looking: boolean): void
  isPlayBlocked(game?: GameStateRecord): boolean
  isTouchControlsEnabled(): boolean
  isRightStickActive(): boolean
  resetGamepadState(): void
  updateTouchState(): void
}

/** State of all input devices, and the player's settings for them. Times are milliseconds. */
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

  // Controls that each device holds down.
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
  _lookSensitivity = 1 // factor on the speed of looking around
  _steamInputMode = false

  // Keys that are down, and the times of taps: two quick ones make a trick.
  _keyToAction = new Map<string, KeyAction>() // action of each key code; filled by `bindKeys`
  readonly _heldCodes = new Set<string>()
  readonly _keyboardFlightLook = { up: false, down: false }
  _keyboardFlightIntentSmoothedY = 0 // vertical input of the keys: -1 climbs, 1 descends
  _keyboardFlightIntentLastMs: number | null = null
  _doubleTapWindowMs = 280
  _tapMaxHoldMs = 130
  _tapMaxGapMs = 130
  _lastForwardTapMs = 0
  _leftPressStartMs = 0
  _rightPressStartMs = 0
  _leftTapReleaseMs = 0
  _rightTapReleaseMs = 0

  // Tricks that taps of keys or flicks of a stick have requested.
  _rollRequest = 0 // side of the barrel roll: -1 left, 1 right, 0 none
  _clapRequest = false

  // Mouse and wheel. The virtual pointer goes from 0 to 1 across the window.
  readonly _mouseScreenPosGlobal = { x: 0.5, y: 0.5 }
  _keyboardTrackpadLastMoveMs = 0
  _mouseDeviceFlipAccum = 0 // travel of the mouse while a gamepad is in use, px
  _flightLookIdleLast: number | null = null
  readonly _perchLookDelta = { x: 0, y: 0 } // travel of the mouse since the view from a roof last read it, px
  _clickTimer: ReturnType<typeof setTimeout> | undefined
  _scrollAltitudeBudgetSec = 0 // how long the wheel still descends at full input, seconds; negative climbs
  _scrollAltitudeIntentY = 0 // vertical input of the wheel: -1 climbs, 1 descends
  _scrollIntentLastMs = 0
  camera: Camera | null = null
  scene: Scene | null = null
  pickupManager: PickupSource | null = null

  // The view around a braking bird, radians.
  isLookingAround = false
  readonly lookOffset = { x: 0, y: 0 }
  readonly lookAroundLimits: LookLimits = { ...DEFAULT_LOOK_AROUND_LIMITS }

  readonly _pad = new PadState()
  _gamepadType: GamepadType = 'generic'
  readonly _touch = new TouchControls()
  _mic: MicCooListener | null = null

  // Records that `steeringOffset` and `flightLook` reuse for every answer.
  readonly _steeringOffset = { x: 0, y: 0 }
  readonly _flightLook = { x: 0, y: 0 }
}
