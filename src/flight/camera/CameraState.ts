import { type PerspectiveCamera, Quaternion, Vector3 } from 'three'
import type { PlayerObject } from '../bird/PlayerObject'
import type { CameraControls } from '../controls'
import type { RoofPoint } from '../landingPlace'
import { type CameraConfig, defaultCameraConfig } from './cameraConfig'

/**
 * All that the camera remembers while it follows the bird. `config` is read afresh every frame and may be written while
 * the game runs. Lengths are world units, angles radians, fields of view degrees. An intensity goes from 0 to 1.
 */
export class CameraState {
  config: CameraConfig = defaultCameraConfig()
  readonly _defaultConfig: CameraConfig = defaultCameraConfig()
  inputHandler: CameraControls | null = null

  // Where it is, and where it wants to be
  readonly baseOffset = new Vector3().copy(this.config.baseOffset) // from the bird, turns with it
  readonly dynamicOffset = new Vector3() // on top; x: swing in turns, y: height at speed
  readonly currentPosition: Vector3
  readonly currentLookTarget: Vector3
  readonly targetPosition = new Vector3()
  readonly targetLookTarget = new Vector3()
  _distanceScale = 1 // the player's setting, 0.7..1.8
  _proximityScale = 1 // as small as the bird is drawn
  _reducedMotion = false // the player's setting
  _idleTime = 0 // s

  // How the bird moves, smoothed
  readonly playerVelocity = new Vector3() // per second
  playerAngularVelocity = 0 // left is positive
  readonly previousPlayerPosition: Vector3 // in the frame before
  previousPlayerRotation: number

  isSlowingDown = false
  slowDownIntensity = 0
  isIntroZooming = false
  introZoomIntensity = 0

  // Yaw and pitch of the view: while braking, and in flight
  currentLookOffsetX = 0
  currentLookOffsetY = 0
  flightLookOffsetX = 0
  flightLookOffsetY = 0
  _flightLookBlend = 1 // what counts of the second pair, 0 while braking
  _flightUpAssistIntensity = 0 // looking up

  // Dives and height
  _swoopIntensity = 0
  _prevSwoopIntensity = 0 // in the frame before
  _smoothSwoopDelta = 0 // its change in a frame
  _smoothAltitudeFollow = 0 // how far the camera rises with the bird in its band

  // Banks
  _smoothDutch = 0 // roll of the horizon
  _smoothHeightDip = 0
  readonly _prevDipOffset = new Vector3() // that dip in world axes, as last added to the camera

  // Field of view: that of the camera when it began, and what is added for each cause
  initialFov: number
  _smoothBankFov = 0
  _smoothSpeedFov = 0
  _smoothSwoopFov = 0
  _smoothLowSoarFov = 0

  // On a roof: yaw as the bird's heading, pitch positive up
  isPerched = false
  _perchRoof: RoofPoint | null = null // none: the eye stays with the bird
  _perchYaw = 0
  _perchPitch = 0
  _perchFacing = 0 // the bird's heading as it landed
  // The way to the roof, and the way back
  _perchEnterT = 1 // how much of it lies behind, 0..1
  readonly _perchEnterFromPos = new Vector3()
  readonly _perchEnterFromTurn = new Quaternion()
  readonly _perchEnterBirdPos = new Vector3()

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
}
