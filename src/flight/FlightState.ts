import { type AnimationAction, type AnimationClip, type AnimationMixer, type Object3D, Vector3 } from 'three'
import { GameConstants } from '@/core/GameConstants'
import type { BuildingForcefield } from '@/world/collision/BuildingForcefield'
import type { PlayerObject } from './bird/PlayerObject'
import { type BirdBones, defaultPose } from './bird/pose'
import type { CameraController } from './camera/CameraController'
import type { FlightControls } from './controls'
import type { LandingCandidate } from './landingPlace'
import type { SolidCity } from './neighbours'
import type { TrailManager } from './trail/TrailManager'
import * as tuning from './tuning'

const { PLAYER, PERFORMANCE, WIND } = GameConstants

type RollPhase = 'none' | 'windup' | 'roll' | 'recovery'

/**
 * All that a flight remembers, and all that may be tuned while it lasts: everybody may write it, and every frame reads it
 * afresh. `tuning.ts` tells what the numbers in the tables mean. Lengths are world units, speeds units per second, angles
 * radians. A blend goes from 0 to 1.
 */
export class FlightState {
  deltaTime: number = PERFORMANCE.DEFAULT_DELTA_TIME // s, of this frame
  inputHandler: FlightControls | null = null
  playerObject: PlayerObject | null = null

  // Steering: left is positive
  controlConfig = { ...tuning.controlConfig }
  steering = { ...tuning.steering }
  turnSensitivity = 1 // the player's setting, 1 as designed
  _turnCeilingScale = 1 // how tight a turn it allows, 0.7..1.3
  rotationMomentum = 0 // the wish to turn, -1..1
  _rawSteerInput = 0 // that wish as the controls have it now
  _turnImpulse = 0 // what is left of the kick into a turn, 1..0
  _wasTurnNeutral = true // in the frame before
  _hoverTurnBlend = 0 // while braking
  _idleWobbleTime = 2 * Math.PI * Math.random() // s, each flight starts elsewhere
  _idleWobbleBlend = 0 // while left alone
  targetPlayerRotation = 0 // the heading that the bird turns to, never wrapped
  _yawAnticipation = 0 // how far the nose of the model leads into a turn
  _prevYawForRate: number | null = null // the heading in the frame before

  // Bank: left wing down is negative
  maxTiltAngle: number = PLAYER.MAX_TILT_ANGLE
  bankAmount = 0
  _bankVelocity = 0 // per second
  tiltAmount = 0 // a small roll on top, on a spring of its own
  _tiltVelocity = 0
  _storedBankEnergy = 0 // comes back as speed, 0..6
  _prevBankSign = 0 // side of the last turn
  readonly _bankWorldOffset = new Vector3() // how far the bank swings the model aside

  // Speed
  speedFeel = { ...tuning.speedFeel }
  minPlayerSpeed: number = PLAYER.MIN_SPEED
  maxPlayerSpeed: number = PLAYER.MAX_SPEED
  playerAcceleration: number = PLAYER.ACCELERATION // per second
  playerDeceleration: number = PLAYER.DECELERATION
  hoverSpeed = 4 // the least while braking
  speedSustainBase = 2.5 // always flown on top
  forwardMomentum = 0 // the wish to speed up, 0..1
  readonly targetPlayerVelocity = new Vector3(0, 0, PLAYER.DEFAULT_SPEED) // only z
  _presentationSpeed: number | null = null // as it looks: smoothed, with wind and dive
  _wasMovingForward = false // thrust in the frame before

  windEnabled: boolean = WIND.ENABLED
  currentWindEffect = 0 // on the speed, from behind positive
  currentHeadwindIntensity = 0 // 0..1

  // Height in the band, positive above the base height
  altitudeConfig = { ...tuning.altitudeConfig }
  altitudeFeel = { ...tuning.altitudeFeel }
  proximity = { ...tuning.proximity }
  _mouseHeightOffset = 0 // whatever device steers it
  _autoplayAltitudeIntent: number | null = null // -1 climbs, 1 dives; none: the player's controls count
  _smoothedAltitudeIntentY = 0 // -1 climbs, 1 dives; for the camera
  _swoopPitch = 0 // how deep a swoop the pilot asks for, 0..1
  _prevAltProxy = 0 // height in the frame before, with the swoop
  _altFlowVel = 0 // change of that height, smoothed
  _altFlowPitch = 0 // how far the nose follows it, down is positive

  // Pitch: nose down is positive
  pitchAmount = 0
  _visualPitchSmoothed: number = PLAYER.BASE_FORWARD_TILT // of the model
  _accelPitch = 0 // from speeding up
  _lastVelocityZ: number | null = null // speed in the frame before

  // Tricks: right is positive
  tricks = { ...tuning.tricks }
  _rollTime = -1 // s, none: -1
  _rollDir = 0
  _rollPhase: RollPhase = 'none'
  _rollPhaseFrac = 0 // of the phase, 0..1
  _rollAngle = 0
  _rollTuckBlend = 0 // wings tucked
  _rollSpinFrac = -1 // of the spin, 0..1, none: -1
  _clapTimer = 0 // s left of a wing clap

  // Wings: they beat for a while, then rest for a while
  _glideSettings: tuning.GlideSettings | undefined
  _glideLocked = false // rest for good
  _glideAmount = 0 // how far they rest, 0..1
  _wasGlideIntent = false // whether they want to
  _glideIntentBlend = 0
  _glideOscillation = 0 // s since they began to rest
  _randomFlapDuration = () => 6 + 5 * Math.random() // s of the next spell
  _randomGlideDuration = () => 1.8 + 2.2 * Math.random()
  _nextFlapDuration = this._randomFlapDuration()
  _nextGlideDuration = this._randomGlideDuration()
  _isGlidePhase = false
  _cycleTime = 0 // s since this spell began
  _bankedGlideTimer = 0 // s that a glide may still last in a turn
  _fastReleaseGlideTimer = 0 // s left of the glide after a thrust
  _ascentFlapBlend = 0 // climbing
  _descentBiasPeak = 0 // 1 in a dive by key, fades after it
  _pulloutTimer = 0 // s left of the hard beating after a dive
  _swoopWingSetBlend = 0 // spread for a dive

  // Pose and feathers
  pose = { ...defaultPose }
  modelVisual = { ...tuning.modelVisual }
  _wingSweepBlend = 0
  _brakeFlareBlend = 0
  _flutterBlend = 0
  _flutterTime = 0 // s
  _tailHoldTime = 0 // s at high speed
  readonly _tailSpeedUniform = { value: 0.5 } // 0 fanned out, 1 narrow
  readonly _iriTimeUniform = { value: 0 } // s
  readonly _iriMixUniform = { value: 1 } // 0 no iridescence

  // What the buildings do to the flight
  cityGrid: SolidCity | null = null
  avoidanceConfig = { ...tuning.avoidanceConfig }
  readonly _nearbyForcefields: BuildingForcefield[] = [] // filled anew by each look around
  _avoidanceSteerInput = 0 // -0.9..0.9, left is positive
  _avoidanceStuckTimer = 0 // s with the way blocked
  _avoidanceFallbackActive = false // stuck
  _avoidanceClimbAssist = 0 // units up
  _deflectStrength = 0 // turning along a wall, 0..1

  // Roofs to land on
  landingConfig = { ...tuning.landingConfig }
  _landingCandidate: LandingCandidate | null = null // on offer
  readonly _landingRoof = {} as LandingCandidate // the record of every offer
  _landingTimer = 0 // s since the last search

  // Hills: height of the ground below, averaged over different times
  smoothedTerrainHeight: number | null = null
  terrainHeightFast: number | null = null
  terrainHeightSlow: number | null = null
  smoothedSlopePitch = 0 // rising ground is negative
  _cachedSlopePitch = 0 // gentle slopes left out

  // Model and clip
  playerModel: Object3D | null = null
  activeSkin: string | null = null
  readonly _modelBasePosition = new Vector3()
  _baseModelScale: number | undefined // before it is drawn smaller
  _poseBones: BirdBones | null = null
  animations: AnimationClip[] = []
  mixer: AnimationMixer | null = null
  readonly animationActions: Record<string, AnimationAction | null> = { primary: null }
  animationState = 'primary'
  animationsEnabled = true
  lastAnimationChange = 0 // s, wall clock

  // Who follows the bird
  cameraController: CameraController | null = null
  trailManager: TrailManager | null = null
}
