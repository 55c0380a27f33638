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
 * The state and the settings of a flight. Every field may be written while the game runs: the next frame reads it.
 * `tuning.ts` explains the settings. Lengths are world units, speeds units per second, angles radians. A blend goes
 * from 0 to 1.
 */
export class FlightState {
  deltaTime: number = PERFORMANCE.DEFAULT_DELTA_TIME // duration of this frame, s
  inputHandler: FlightControls | null = null
  playerObject: PlayerObject | null = null

  // Steering: left is positive
  controlConfig = { ...tuning.controlConfig }
  steering = { ...tuning.steering }
  turnSensitivity = 1 // the player's setting, 1 by default
  _turnCeilingScale = 1 // factor on the tightest turn, 0.7..1.3, follows from turnSensitivity
  rotationMomentum = 0 // smoothed steering, -1..1 at the default sensitivity
  _rawSteerInput = 0 // steering before it is smoothed, -1..1
  _turnImpulse = 0 // remaining strength of the kick at the start of a turn, 1..0
  _wasTurnNeutral = true // whether nobody steered in the previous frame
  _hoverTurnBlend = 0 // how far braking slows turns down
  _idleWobbleTime = 2 * Math.PI * Math.random() // clock of the idle wobble, s; starts at random
  _idleWobbleBlend = 0 // strength of the gentle drift left and right while nobody steers
  targetPlayerRotation = 0 // heading to which the bird turns; grows beyond a full circle
  _yawAnticipation = 0 // how far the model's nose leads into a turn
  _prevYawForRate: number | null = null // heading in the previous frame

  // Bank: left wing down is negative
  maxTiltAngle: number = PLAYER.MAX_TILT_ANGLE
  bankAmount = 0
  _bankVelocity = 0 // change of the bank per second
  tiltAmount = 0 // small roll on top of the bank, on a spring of its own
  _tiltVelocity = 0 // change of the tilt per second
  _storedBankEnergy = 0 // energy gathered in banks, 0..6; comes back as speed
  _prevBankSign = 0 // side of the last turn: 1 left, -1 right
  readonly _bankWorldOffset = new Vector3() // how far the bank swings the model aside, in world axes

  // Speed
  speedFeel = { ...tuning.speedFeel }
  minPlayerSpeed: number = PLAYER.MIN_SPEED
  maxPlayerSpeed: number = PLAYER.MAX_SPEED
  playerAcceleration: number = PLAYER.ACCELERATION // units per second, per second
  playerDeceleration: number = PLAYER.DECELERATION // units per second, per second
  hoverSpeed = 4 // lowest speed while braking
  speedSustainBase = 2.5 // speed that is always added to the bird's own
  forwardMomentum = 0 // smoothed thrust, 0..1
  readonly targetPlayerVelocity = new Vector3(0, 0, PLAYER.DEFAULT_SPEED) // speed to reach; only z counts
  _presentationSpeed: number | null = null // speed as it is shown: smoothed, with wind and dive
  _wasMovingForward = false // whether there was thrust in the previous frame

  windEnabled: boolean = WIND.ENABLED
  currentWindEffect = 0 // speed that the wind adds; a tailwind is positive
  currentHeadwindIntensity = 0 // strength of the headwind, 0..1

  // Height in the band around the base height: above it is positive
  altitudeConfig = { ...tuning.altitudeConfig }
  altitudeFeel = { ...tuning.altitudeFeel }
  proximity = { ...tuning.proximity }
  _mouseHeightOffset = 0 // height in the band, whatever device steers it
  _autoplayAltitudeIntent: number | null = null // the autopilot's input: -1 climbs, 1 dives; null without one
  _smoothedAltitudeIntentY = 0 // vertical input for the camera: -1 climbs, 1 dives
  _swoopPitch = 0 // how deep a swoop the pilot asks for, 0..1
  _prevAltProxy = 0 // height in the previous frame, less the depth of the swoop
  _altFlowVel = 0 // smoothed change of height per second, with the swoop
  _altFlowPitch = 0 // how far the nose follows the change of height; down is positive

  // Pitch: nose down is positive
  pitchAmount = 0
  _visualPitchSmoothed: number = PLAYER.BASE_FORWARD_TILT // pitch of the model
  _accelPitch = 0 // share of the pitch that comes from speeding up
  _lastVelocityZ: number | null = null // speed in the previous frame

  // Tricks: right is positive
  tricks = { ...tuning.tricks }
  _rollTime = -1 // time since the barrel roll began, s; -1 without a roll
  _rollDir = 0 // side of the roll: -1 left, 1 right
  _rollPhase: RollPhase = 'none'
  _rollPhaseFrac = 0 // progress of the roll's phase, 0..1
  _rollAngle = 0
  _rollTuckBlend = 0 // how far the wings are tucked in a roll
  _rollSpinFrac = -1 // progress of the roll's spin, 0..1; -1 outside it
  _clapTimer = 0 // time left of a wing clap, s

  // Wings: spells of beating and of gliding take turns
  _glideSettings: tuning.GlideSettings | undefined // settings that replace those of `glide` in tuning.ts
  _glideLocked = false // whether the bird glides for good
  _glideAmount = 0 // how far the wings rest, 0..1
  _wasGlideIntent = false // whether the wings were to rest in the previous frame
  _glideIntentBlend = 0 // smoothed value of _wasGlideIntent
  _glideOscillation = 0 // time since the wings began to rest, s
  _randomFlapDuration = () => 6 + 5 * Math.random() // length of a spell of beating, s
  _randomGlideDuration = () => 1.8 + 2.2 * Math.random() // length of a spell of gliding, s
  _nextFlapDuration = this._randomFlapDuration()
  _nextGlideDuration = this._randomGlideDuration()
  _isGlidePhase = false // whether the present spell is one of gliding
  _cycleTime = 0 // time since the present spell began, s
  _bankedGlideTimer = 0 // how long a glide may still last in a turn, s
  _fastReleaseGlideTimer = 0 // time left of the glide that follows a thrust, s
  _ascentFlapBlend = 0 // how hard the wings beat for a climb
  _descentBiasPeak = 0 // 1 while a key dives the bird; fades afterwards
  _pulloutTimer = 0 // time left of the hard beating after a dive, s
  _swoopWingSetBlend = 0 // how far the wings are spread for a dive

  // Pose and feathers
  pose = { ...defaultPose }
  modelVisual = { ...tuning.modelVisual }
  _wingSweepBlend = 0 // how far a fast glide sweeps the wings back
  _brakeFlareBlend = 0 // how far braking spreads the tail
  _flutterBlend = 0 // how much the wing tips flutter
  _flutterTime = 0 // clock of the flutter, s
  _tailHoldTime = 0 // time at high speed, s
  readonly _tailSpeedUniform = { value: 0.5 } // width of the tail: 0 fanned out, 1 narrow
  readonly _iriTimeUniform = { value: 0 } // clock of the iridescence, s
  readonly _iriMixUniform = { value: 1 } // strength of the iridescence: 0 none

  // Buildings in the way
  cityGrid: SolidCity | null = null
  avoidanceConfig = { ...tuning.avoidanceConfig }
  readonly _nearbyForcefields: BuildingForcefield[] = [] // what blocks around the bird; filled anew by every search
  _avoidanceSteerInput = 0 // steering away from buildings, -0.9..0.9, left is positive
  _avoidanceStuckTimer = 0 // how long the way has been blocked, s
  _avoidanceFallbackActive = false // whether the bird is stuck
  _avoidanceClimbAssist = 0 // how far a stuck bird is lifted
  _deflectStrength = 0 // how strongly the bird turns along a wall, 0..1

  // Roofs to land on
  landingConfig = { ...tuning.landingConfig }
  _landingCandidate: LandingCandidate | null = null // the roof on offer
  readonly _landingRoof = {} as LandingCandidate // record that every offer reuses
  _landingTimer = 0 // time since the last search for a roof, s

  // Hills: the ground below, averaged over different times
  smoothedTerrainHeight: number | null = null
  terrainHeightFast: number | null = null
  terrainHeightSlow: number | null = null
  smoothedSlopePitch = 0 // pitch along the slope; rising ground is negative
  _cachedSlopePitch = 0 // smoothedSlopePitch, but 0 on gentle slopes

  // Model and animation
  playerModel: Object3D | null = null
  activeSkin: string | null = null
  readonly _modelBasePosition = new Vector3()
  _baseModelScale: number | undefined // scale of the model at full size
  _poseBones: BirdBones | null = null
  animations: AnimationClip[] = []
  mixer: AnimationMixer | null = null
  readonly animationActions: Record<string, AnimationAction | null> = { primary: null }
  animationState = 'primary'
  animationsEnabled = true
  lastAnimationChange = 0 // wall-clock time, s

  // Followers of the bird
  cameraController: CameraController | null = null
  trailManager: TrailManager | null = null
}
