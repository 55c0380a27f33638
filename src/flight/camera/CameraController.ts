import { MathUtils, type PerspectiveCamera, Vector3 } from 'three'
import type { PlayerObject } from '../bird/PlayerObject'
import type { CameraControls } from '../controls'
import { type CameraConfig, type CameraConfigChanges, defaultCameraConfig, mergeCameraConfig } from './cameraConfig'
import { dollyIn, placeCamera, trackBird } from './chase'
import { breatheFov, leanWithBank } from './lens'
import { lookAround, lookWhileFlying } from './look'
import { aimAtBird, aimCamera, swingInTurns } from './targets'

/**
 * Follows the bird like a friend: a smoothed chase position behind and above it, with a layer for each thing that the
 * bird does. `config` is read afresh every frame and may be written while the game runs.
 */
export class CameraController {
  config: CameraConfig = defaultCameraConfig()
  readonly _defaultConfig: CameraConfig = defaultCameraConfig()
  readonly baseOffset = new Vector3().copy(this.config.baseOffset)
  inputHandler: CameraControls | null = null

  readonly initialFov: number
  readonly currentPosition: Vector3
  readonly currentLookTarget: Vector3
  readonly targetPosition = new Vector3()
  readonly targetLookTarget = new Vector3()
  readonly dynamicOffset = new Vector3() // x: swing in turns, y: height at speed

  readonly playerVelocity = new Vector3()
  playerAngularVelocity = 0
  readonly previousPlayerPosition: Vector3
  previousPlayerRotation: number

  isSlowingDown = false
  slowDownIntensity = 0
  isIntroZooming = false
  introZoomIntensity = 0

  // Look angles, yaw and pitch: while braking, and in flight
  currentLookOffsetX = 0
  currentLookOffsetY = 0
  flightLookOffsetX = 0
  flightLookOffsetY = 0
  _flightLookBlend = 1
  _flightUpAssistIntensity = 0

  _distanceScale = 1
  _proximityScale = 1
  _reducedMotion = false
  _swoopIntensity = 0
  _prevSwoopIntensity = 0
  _smoothSwoopDelta = 0
  _smoothAltitudeFollow = 0
  _idleTime = 0

  _smoothDutch = 0
  _smoothHeightDip = 0
  readonly _prevDipOffset = new Vector3()
  _smoothBankFov = 0
  _smoothSpeedFov = 0
  _smoothSwoopFov = 0
  _smoothLowSoarFov = 0

  constructor(
    readonly camera: PerspectiveCamera,
    readonly player: PlayerObject,
  ) {
    this.config.distance = this.baseOffset.length()
    this.initialFov = camera.fov
    this.currentPosition = camera.position.clone()
    this.currentLookTarget = player.position.clone()
    this.previousPlayerPosition = player.position.clone()
    this.previousPlayerRotation = player.rotation.y
  }

  update(dt: number): void {
    this.#easeModes(dt)
    lookWhileFlying(this, dt)
    lookAround(this, dt)
    leanWithBank(this, dt)
    breatheFov(this, dt)
    trackBird(this, dt)
    swingInTurns(this, dt)
    this.#aim(dt)
    placeCamera(this, dt)
  }

  /** Jumps to where the camera would come to rest. */
  snapToTarget(): void {
    this.dynamicOffset.set(0, 0, 0)
    this.playerVelocity.set(0, 0, 0)
    this.playerAngularVelocity = 0
    this.previousPlayerPosition.copy(this.player.position)
    this.previousPlayerRotation = this.player.rotation.y
    this.#aim(1 / 60)
    this.camera.position.copy(this.currentPosition.copy(this.targetPosition))
    this.camera.lookAt(this.currentLookTarget.copy(this.targetLookTarget))
  }

  /** A distance that differs from the present one wins over any base offset in the record. */
  applyConfig(changes: CameraConfigChanges | undefined): void {
    if (!changes) {
      console.warn('CameraController: applyConfig was called with an undefined config. No changes were applied.')
      return
    }
    const config = mergeCameraConfig(this._defaultConfig, changes)
    if (config.distance !== this.config.distance) {
      if (this.baseOffset.lengthSq() === 0) this.baseOffset.z = -1
      const { x, y, z } = this.baseOffset.setLength(config.distance)
      config.baseOffset = { x, y, z }
    } else if (!this.baseOffset.copy(config.baseOffset).equals(this.config.baseOffset)) {
      config.distance = this.baseOffset.length()
    }
    this.config = config
    this.#pushLookLimits()
  }

  getConfig(): CameraConfig {
    return structuredClone(this.config)
  }

  setInputHandler(inputHandler: CameraControls): void {
    this.inputHandler = inputHandler
    this.#pushLookLimits()
  }

  /** The player's camera distance, 1 as designed. */
  setDistanceScale(scale: number): void {
    if (Number.isFinite(scale)) this._distanceScale = MathUtils.clamp(scale, 0.7, 1.8)
  }

  setProximityScale(scale: number): void {
    this._proximityScale = Number.isFinite(scale) ? scale : 1
  }

  setSwoopIntensity(intensity: number): void {
    this._swoopIntensity = intensity
  }

  setSlowDown(slowingDown: boolean): void {
    if (this.config.slowDownEffect.enabled) this.isSlowingDown = slowingDown
  }

  setReducedMotion(reduced: boolean): void {
    this._reducedMotion = reduced
  }

  isReducedMotion(): boolean {
    return this._reducedMotion
  }

  setFlightLook(enabled: boolean): void {
    this.config.flightLook.enabled = enabled
  }

  setIntroZoom(zooming: boolean): void {
    if (this.config.introZoom.enabled) this.isIntroZooming = zooming
  }

  setIntroZoomImmediate(zooming: boolean): void {
    this.isIntroZooming = zooming && this.config.introZoom.enabled
    this.introZoomIntensity = this.isIntroZooming ? 1 : 0
  }

  setFollowSpeed(speed: number): void {
    this.config.followSpeed = speed
  }

  setTurnResponse(enabled: boolean, maxSideOffset?: number, offsetSpeed?: number): void {
    const response = this.config.turnResponse
    response.enabled = enabled
    response.maxSideOffset = maxSideOffset ?? response.maxSideOffset
    response.offsetSpeed = offsetSpeed ?? response.offsetSpeed
  }

  setPrediction(enabled: boolean, positionLookahead?: number, rotationLookahead?: number): void {
    const prediction = this.config.prediction
    prediction.enabled = enabled
    prediction.positionLookahead = positionLookahead ?? prediction.positionLookahead
    prediction.rotationLookahead = rotationLookahead ?? prediction.rotationLookahead
  }

  setBaseOffset(x: number, y: number, z: number): void {
    this.config.baseOffset = { x, y, z }
    this.config.distance = this.baseOffset.set(x, y, z).length()
  }

  #easeModes(dt: number): void {
    const { slowDownEffect, introZoom } = this.config
    const slow = this.isSlowingDown ? 1 : 0
    this.slowDownIntensity = MathUtils.lerp(this.slowDownIntensity, slow, dt * slowDownEffect.transitionSpeed)
    const intro = this.isIntroZooming ? 1 : 0
    this.introZoomIntensity = introZoom.enabled
      ? MathUtils.lerp(this.introZoomIntensity, intro, dt * introZoom.transitionSpeed)
      : 0
  }

  #aim(dt: number): void {
    aimCamera(this, dt)
    aimAtBird(this)
    dollyIn(this)
  }

  #pushLookLimits(): void {
    const { maxHorizontal, maxVerticalUp, maxVerticalDown } = this.config.lookAround
    this.inputHandler?.setLookAroundLimits?.({ maxHorizontal, maxVerticalUp, maxVerticalDown })
  }
}
