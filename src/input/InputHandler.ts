import type { Camera, Scene } from 'three'
import { Belongings } from '@/core/Belongings'
import { type DeviceCalls, DeviceState, type InputHandlers } from './DeviceState'
import { activePad } from './gamepad/browserPad'
import { pollGamepad, releasePad, unplugPad } from './gamepad/gamepad'
import type { GamepadType } from './gamepad/padState'
import {
  type AnalogStick,
  type GameStateRecord,
  type InputDevice,
  type InputState,
  releaseControls,
} from './heldControls'
import type { KeyBindings } from './keyboard/keyBindings'
import {
  bindKeys,
  keyboardIntent,
  pressKey,
  pressKeyOutsidePlay,
  releaseAllKeys,
  releaseKey,
  smoothKeyboardIntent,
} from './keyboard/keyboard'
import { type LookLimits, limitLook } from './lookAround'
import { flightLook, isFlownByHand, lookStick, mergeInput, steeringOffset, takeLookTravel } from './merge'
import { playerCooSound } from './microphone/playerCooSound'
import { speakToCoo } from './microphone/speakToCoo'
import { centerPointer, clickMouse, moveMouse, returnPointer } from './mouse/mouse'
import type { PickupSource } from './mouse/pickupPicking'
import { spendWheel, turnWheel } from './mouse/wheel'
import { beginSwipe, endSwipe, flyWithJoystick, liftFingers, moveJoystick, moveSwipe } from './touch/touch'

/**
 * All input devices of the player in one: keyboard, mouse, wheel, gamepad, touch and microphone. Vertical input follows
 * the screen (negative climbs), the turn axis follows the bird (positive turns left). Times are milliseconds.
 */
export class InputHandler extends DeviceState implements DeviceCalls {
  readonly #listeners = new Belongings()
  readonly #touchListeners = new Belongings()

  constructor() {
    super()
    this.setKeyBindings()
  }

  setHandlers(handlers: Partial<InputHandlers>): void {
    Object.assign(this.handlers, handlers)
  }

  /** Sets the control mode. Only "keyboard" is in use; "mouse", which old settings may still hold, means the same. */
  setControlMode(mode: string): void {
    this._controlMode = mode === 'mouse' ? 'keyboard' : mode
    this.resetMouseControlState()
    if (this._controlMode !== 'keyboard') releaseAllKeys(this)
  }

  /** Sets the player's own keys. All other actions keep their default keys. */
  setKeyBindings(own?: Partial<KeyBindings> | null): void {
    bindKeys(this, own)
  }

  /** Swaps climb and descent on keys, wheel and gamepad. */
  setInvertYAxis(inverted: boolean): void {
    this._invertYAxis = inverted
  }

  setInvertLookY(inverted: boolean): void {
    this._invertLookY = inverted
  }

  setMouseAltitude(enabled: boolean): void {
    this._mouseAltitudeEnabled = enabled
  }

  isMouseAltitudeEnabled(): boolean {
    return this._mouseAltitudeEnabled
  }

  setMouseTurn(enabled: boolean): void {
    this._mouseTurnEnabled = enabled
  }

  setRightStickAltitude(enabled: boolean): void {
    this._rightStickAltitude = enabled
  }

  /** Sets how fast the player looks around. 1 is a setting of 100 percent. */
  setLookSensitivity(factor: number): void {
    this._lookSensitivity = factor > 0 ? factor : 1
  }

  setLookAroundLimits(limits: Partial<LookLimits> = {}): void {
    limitLook(this, limits)
  }

  /** Reads the controller through Steam Input instead of the browser, as long as Steam Input has one. */
  setSteamInputMode(enabled: boolean): void {
    this._steamInputMode = enabled
    this._pad.steamWasActive = this._pad.steamTypeAsked = false
  }

  registerEventListenersWithState(getGameState: () => GameStateRecord): void {
    this.removeEventListeners()
    this._gameStateGetter = getGameState
    const { signal } = this.#listeners
    window.addEventListener('keydown', (event) => this.handleKeyDownWithState(event, getGameState()), { signal })
    window.addEventListener('keyup', (event) => this.handleKeyUp(event), { signal })
    window.addEventListener('click', (event) => !this.isPlayBlocked() && this.handleMouseClick(event), { signal })
    window.addEventListener('mousemove', (event) => this.handleMouseMove(event), { signal })
    window.addEventListener('wheel', (event) => this.handleWheel(event), { signal, passive: true })
    window.addEventListener('gamepadconnected', (event) => this.handleGamepadConnected(event), { signal })
    window.addEventListener('gamepaddisconnected', (event) => this.handleGamepadDisconnected(event), { signal })
  }

  removeEventListeners(): void {
    this.#listeners.dispose()
    this._gameStateGetter = null
  }

  /** Listens to touches. The listeners are not passive, since they keep the page from scrolling and zooming. */
  registerTouchListeners(): void {
    if (!this._touch.enabled) return
    this.removeTouchListeners()
    const options = { signal: this.#touchListeners.signal, passive: false }
    window.addEventListener('touchstart', (event) => this.handleTouchStart(event), options)
    window.addEventListener('touchmove', (event) => this.handleTouchMove(event), options)
    window.addEventListener('touchend', (event) => this.handleTouchEnd(event), options)
    window.addEventListener('touchcancel', (event) => this.handleTouchCancel(event), options)
  }

  removeTouchListeners(): void {
    this.#touchListeners.dispose()
  }

  shouldProcessInput({ showInstructions, isPaused, showGameOver }: GameStateRecord): boolean {
    return !showInstructions && !isPaused && !showGameOver
  }

  /** Whether a screen in front of the game takes the input. Without a game it is false. */
  isPlayBlocked(game = this._gameStateGetter?.()): boolean {
    return game !== undefined && !this.shouldProcessInput(game)
  }

  getInputState(): InputState {
    return mergeInput(this)
  }

  /** The joystick on the touchscreen while it is in use, or else the gamepad's left stick. */
  getAnalogInput(): AnalogStick {
    return this._touch.enabled && this._touch.stick.active ? this._touch.stick : this._pad.stick
  }

  getMouseScreenOffset(): { x: number; y: number } {
    return steeringOffset(this)
  }

  getFlightLookOffset(): { x: number; y: number } {
    return flightLook(this)
  }

  isManualFlightInputActive(): boolean {
    return isFlownByHand(this)
  }

  isMovementInputActive(): boolean {
    const { movingForward, movingBackward, rotatingLeft, rotatingRight } = mergeInput(this)
    return movingForward || movingBackward || rotatingLeft || rotatingRight
  }

  getLastInputDevice(): InputDevice {
    return this._lastInputDevice
  }

  consumeRollRequest(): number {
    const side = this._rollRequest
    this._rollRequest = 0
    return side
  }

  consumeClapRequest(): boolean {
    const clap = this._clapRequest
    this._clapRequest = false
    return clap
  }

  /** Makes the bird coo, whatever device asks. Returns false while the last coo still sounds or if the game refuses. */
  triggerCoo(): boolean {
    const { onCoo } = this.handlers
    if (!onCoo || playerCooSound.playing() || onCoo() === false) return false
    playerCooSound.play()
    return true
  }

  handleKeyDown(event: KeyboardEvent): void {
    pressKey(this, event)
  }

  handleKeyDownWithState(event: KeyboardEvent, game: GameStateRecord): void {
    if (this.shouldProcessInput(game)) this.handleKeyDown(event)
    else pressKeyOutsidePlay(this, event, game)
  }

  handleKeyUp(event: KeyboardEvent): void {
    releaseKey(this, event)
  }

  getKeyboardFlightIntentY(): number {
    return keyboardIntent(this)
  }

  updateKeyboardFlightIntent(): void {
    smoothKeyboardIntent(this)
  }

  /** Lets clicks collect the seeds under the cursor. */
  initializeMousePicking(camera: Camera, scene: Scene, pickupManager: PickupSource): void {
    this.camera = camera
    this.scene = scene
    this.pickupManager = pickupManager
  }

  handleMouseMove(event: MouseEvent): void {
    moveMouse(this, event)
  }

  handleMouseClick(event: MouseEvent): void {
    clickMouse(this, event)
  }

  handleWheel(event: WheelEvent): void {
    turnWheel(this, event)
  }

  updateFlightLookIdle(): void {
    returnPointer(this)
  }

  updateScrollAltitude(): void {
    spendWheel(this)
  }

  getScrollAltitudeIntentY(): number {
    return this._scrollAltitudeIntentY
  }

  getLookStick(): { x: number; y: number } {
    return lookStick(this)
  }

  consumePerchLookDelta(): { x: number; y: number } {
    return takeLookTravel(this)
  }

  centerVirtualPointer(): void {
    centerPointer(this)
    this._perchLookDelta.x = this._perchLookDelta.y = 0
  }

  resetMouseControlState(): void {
    clearTimeout(this._clickTimer)
    releaseControls(this.mouseControlState)
    centerPointer(this)
  }

  setLookingAround(looking: boolean): void {
    this.isLookingAround = looking
  }

  /** Yaw and pitch of the view around a braking bird, radians. The record is updated with the view. */
  getLookOffset(): { x: number; y: number } {
    return this.lookOffset
  }

  resetLookOffset(): void {
    this.lookOffset.x = this.lookOffset.y = 0
  }

  updateGamepadState(game?: GameStateRecord): void {
    pollGamepad(this, game)
  }

  resetGamepadState(): void {
    releasePad(this)
  }

  handleGamepadConnected({ gamepad }: GamepadEvent): void {
    this._pad.index ??= gamepad.index
  }

  handleGamepadDisconnected({ gamepad }: GamepadEvent): void {
    unplugPad(this, gamepad)
  }

  getActiveGamepad(): Gamepad | null {
    return activePad(this._pad)
  }

  getGamepadType(): GamepadType {
    return this._gamepadType
  }

  isRightStickActive(): boolean {
    return this._pad.look.active
  }

  isGamepadAltitudeActive(): boolean {
    return this._pad.altitude !== 0
  }

  enableTouchControls(): void {
    this._touch.enabled = true
  }

  isTouchControlsEnabled(): boolean {
    return this._touch.enabled
  }

  /**
   * Moves the joystick on the touchscreen. x and y: offset of the thumb from the centre, -1..1, y down; 0 on release.
   */
  setVirtualJoystick(x: number, y: number): void {
    moveJoystick(this, x, y)
  }

  updateTouchState(): void {
    flyWithJoystick(this)
  }

  /** Sets which altitude button is held on the touchscreen: -1 for "Fly up", 1 for "Fly down", 0 for none. */
  setAltitudeButton(direction: number): void {
    this._touch.altitude = Math.min(1, Math.max(-1, direction))
  }

  resetTouchState(): void {
    liftFingers(this)
  }

  handleTouchStart(event: TouchEvent): void {
    beginSwipe(this, event)
  }

  handleTouchMove(event: TouchEvent): void {
    moveSwipe(this, event)
  }

  handleTouchEnd(event: TouchEvent): void {
    endSwipe(this, event)
  }

  handleTouchCancel(event: TouchEvent): void {
    endSwipe(this, event)
  }

  /** Lets the bird coo at loud noises. `onFailure` is called when no microphone can be used. */
  setSpeakToCoo(enabled: boolean, onFailure?: () => void): void {
    speakToCoo(this, enabled, onFailure)
  }

  /** Treats every key, button and finger as released. Bindings and settings stay. */
  reset(): void {
    releaseAllKeys(this)
    this.resetGamepadState()
    this.resetTouchState()
    this.resetMouseControlState()
    this.resetLookOffset()
    this._rollRequest = 0
    this._clapRequest = false
    this._scrollAltitudeBudgetSec = this._scrollAltitudeIntentY = 0
  }

  dispose(): void {
    this.removeEventListeners()
    this.removeTouchListeners()
    this.reset()
    this.setSpeakToCoo(false)
    this.camera = this.scene = this.pickupManager = null
  }
}
