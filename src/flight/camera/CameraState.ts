import { type PerspectiveCamera, Quaternion, Vector3 } from 'three'
import type { PlayerObject } from '../bird/PlayerObject'
import type { CameraControls } from '../controls'
import type { RoofPoint } from '../landingPlace'
import { type CameraConfig, defaultCameraConfig } from './cameraConfig'

/**
 * The state and the settings of the camera that follows the bird. `config` may be written while the game runs: the next
 * frame reads it. Lengths are world units, angles radians, fields of view degrees. An intensity goes from 0 to 1.
 */
export class CameraState {
  config: CameraConfig = defaultCameraConfig()
  readonly _defaultConfig: CameraConfig = defaultCameraConfig()
  inputHandler: CameraControls | null = null

  // Position of the camera, and the point that it looks at: present ones and targets
  readonly baseOffset = new Vector3().copy(this.config.baseOffset) // position relative to the bird, turns with it
  readonly dynamicOffset = new Vector3() // added to baseOffset; x: swing in turns, y: height at speed
  readonly currentPosition: Vector3
  readonly currentLookTarget: Vector3
  readonly targetPosition = new Vector3()
  readonly targetLookTarget = new Vector3()
  _distanceScale = 1 // the player's setting of the distance, 0.7..1.8
  _proximityScale = 1 // scale at which the bird is drawn
  _reducedMotion = false // whether the player has asked for less motion
  _idleTime = 0 // clock of the camera's slow drift, s

  // Smoothed motion of the bird
  readonly playerVelocity = new Vector3() // units per second
  playerAngularVelocity = 0 // turn per second; left is positive
  readonly previousPlayerPosition: Vector3
  previousPlayerRotation: number

  isSlowingDown = false
  slowDownIntensity = 0
  isIntroZooming = false
  introZoomIntensity = 0

  // Yaw (X) and pitch (Y) of the view: `currentLook…` around a braking bird, `flightLook…` in flight
  currentLookOffsetX = 0
  currentLookOffsetY = 0
  flightLookOffsetX = 0
  flightLookOffsetY = 0
  _flightLookBlend = 1 // how much the view in flight counts: 1, and 0 while braking
  _flightUpAssistIntensity = 0 // how far the camera moves back and up because the player looks up

  // Dives and height
  _swoopIntensity = 0
  _prevSwoopIntensity = 0 // _swoopIntensity in the previous frame
  _smoothSwoopDelta = 0 // smoothed change of _swoopIntensity per frame
  _smoothAltitudeFollow = 0 // how far the camera rises with the bird in its band

  // Banks
  _smoothDutch = 0 // roll of the horizon
  _smoothHeightDip = 0 // height that the camera loses in a bank, negative
  readonly _prevDipOffset = new Vector3() // _smoothHeightDip in world axes, as last added to the camera's position

  // Field of view: the first one of the camera, and what bank, speed and swoop add
  initialFov: number
  _smoothBankFov = 0
  _smoothSpeedFov = 0
  _smoothSwoopFov = 0
  _smoothLowSoarFov = 0

  // View from a roof: yaw counts like the bird's heading, pitch is positive up
  isPerched = false
  _perchRoof: RoofPoint | null = null // the roof; null: the view starts from the bird itself
  _perchYaw = 0
  _perchPitch = 0
  _perchFacing = 0 // heading of the bird when it landed
  // The camera's way to the roof and back
  _perchEnterT = 1 // progress on that way, 0..1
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
