import { MathUtils } from 'three'
import type { CameraControls } from '../controls'
import type { RoofPoint } from '../landingPlace'
import { CameraState } from './CameraState'
import type { CameraConfig, CameraConfigChanges } from './cameraConfig'
import { placeCamera, snapCamera, trackBird } from './chase'
import { configure, limitLookAround } from './configure'
import { breatheFov, leanWithBank } from './lens'
import { lookAround, lookWhileFlying } from './look'
import { easeModes } from './modes'
import { lookFromRoof, perch, returnFromRoof } from './perch'
import { aim, swingInTurns } from './targets'

/**
 * The camera that follows the bird. Its position behind and above the bird is smoothed, and turns, banks, speed, dives
 * and braking each change it a little.
 */
export class CameraController extends CameraState {
  update(dt: number): void {
    if (this.isPerched) {
      lookFromRoof(this, dt)
      return
    }
    easeModes(this, dt)
    lookWhileFlying(this, dt)
    lookAround(this, dt)
    leanWithBank(this, dt)
    breatheFov(this, dt)
    trackBird(this, dt)
    swingInTurns(this, dt)
    aim(this, dt)
    if (this._perchEnterT < 1) returnFromRoof(this, dt)
    else placeCamera(this, dt)
  }

  /** Moves the camera at once to where it would come to rest. */
  snapToTarget(): void {
    snapCamera(this)
  }

  /** Starts the view from this point of a roof, or the way back to the bird. */
  setPerch(on: boolean, roof: RoofPoint | null = null): void {
    perch(this, on, roof)
  }

  /** Pitch of the view from a roof in radians, up is positive. 0 in flight. */
  getPerchPitch(): number {
    return this.isPerched ? this._perchPitch : 0
  }

  /** Applies these settings. All others go back to their defaults. */
  applyConfig(changes: CameraConfigChanges | undefined): void {
    configure(this, changes)
  }

  getConfig(): CameraConfig {
    return structuredClone(this.config)
  }

  setInputHandler(inputHandler: CameraControls): void {
    this.inputHandler = inputHandler
    limitLookAround(this)
  }

  /** The player's setting of the camera's distance, 0.7..1.8; 1 by default. */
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

  setBaseOffset(x: number, y: number, z: number): void {
    this.config.baseOffset = { x, y, z }
    this.config.distance = this.baseOffset.set(x, y, z).length()
  }
}
