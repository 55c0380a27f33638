/*
 * Brings the bird into the world and later moves, turns or calms it. enterScene comes first, since
 * moveBirdTo and faceMiddle do nothing without a bird. Place and motion are separate: moveBirdTo
 * leaves heading and momentum alone, and comeToRest leaves the position alone, so a fresh start at
 * another place needs both.
 */
import { MathUtils, type PerspectiveCamera, type Scene, type Vector3Like } from 'three'
import { GameConstants } from '@/core/GameConstants'
import { fitModel, greyBox } from './bird/createBird'
import { PlayerObject } from './bird/PlayerObject'
import { CameraController } from './camera/CameraController'
import type { FlightState } from './FlightState'
import type { FlightStore } from './neighbours'
import { clampToBand } from './steps/altitude'
import { type Animated, startWingBeat } from './steps/animation'
import { standOnTerrain, type Terrain } from './steps/terrain'
import { TrailManager } from './trail/TrailManager'

const { clamp } = MathUtils

type Arriving = Animated &
  Terrain &
  Pick<
    FlightState,
    'playerObject' | 'playerModel' | 'activeSkin' | '_modelBasePosition' | 'trailManager' | 'cameraController'
  > & {
    readonly scene: Scene
    readonly camera: PerspectiveCamera
    readonly store: Pick<FlightStore, 'activeSkin'> | null
    reapplyPlayerSkin(): void
  }

/** Puts the bird into the scene, with its trail and the camera that follows it. */
export function enterScene(flight: Arriving, { x, y, z }: Vector3Like): void {
  const { scene, camera, playerModel: model } = flight
  // A skin that is already set wins over the one in the store.
  flight.activeSkin ??= flight.store?.activeSkin ?? null
  const bird = new PlayerObject(y)
  flight.playerObject = bird
  if (model) {
    fitModel(model)
    // Copied after fitting, so that the base is the place of the fitted model.
    flight._modelBasePosition.copy(model.position)
    bird.add(model)
    startWingBeat(flight, model)
  } else {
    console.warn('Player model not loaded, using fallback cube for Player 1')
    bird.add(greyBox())
  }
  // The bird starts 20 units towards -x from the given point. It is placed before standOnTerrain,
  // which then works with its final x and z.
  bird.position.set(x - 20, y, z)
  standOnTerrain(flight, bird)
  scene.add(bird)

  flight.trailManager = new TrailManager(scene, GameConstants.TRAIL.MAX_LENGTH)
  flight.trailManager.createPlayerTrail()
  // Waits until both the model and the trail exist.
  flight.reapplyPlayerSkin()

  flight.cameraController = new CameraController(camera, bird)
  camera.position.copy(GameConstants.CAMERA.INITIAL_POSITION)
  // Needs the camera's position set first, because lookAt turns it from where it stands.
  camera.lookAt(bird.position)
}

/**
 * Sets the bird down at (x, z), kept within the edges of the world: with max_x at 1000, an x of
 * 1200 becomes 1000.
 */
export function moveBirdTo(flight: Terrain & Pick<FlightState, 'playerObject'>, x: number, z: number): void {
  const bird = flight.playerObject
  if (!bird) return
  const { min_x, max_x, min_z, max_z } = flight.worldConfig.world
  // A bird without a usable base height takes its present height as one. This has to precede the
  // move, which would otherwise write an undefined or NaN height into the position.
  if (!Number.isFinite(bird.userData.baseHeight)) bird.userData.baseHeight = bird.position.y
  bird.position.set(clamp(x, min_x, max_x), bird.userData.baseHeight, clamp(z, min_z, max_z))
  standOnTerrain(flight, bird)
}

/** Turns the bird at once towards the middle of the world. */
export function faceMiddle(flight: Terrain & Pick<FlightState, 'playerObject' | 'targetPlayerRotation'>): void {
  const bird = flight.playerObject
  if (!bird) return
  const { min_x, max_x, min_z, max_z } = flight.worldConfig.world
  const { x, z } = bird.position
  // Setting the target along with the rotation leaves no turn to catch up on. x comes first
  // because heading 0 looks along +z: from (100, 0) with the middle at (0, 0), atan2(-100, 0)
  // gives -π/2, towards -x. Exactly in the middle the result is 0.
  flight.targetPlayerRotation = bird.rotation.y = Math.atan2((min_x + max_x) / 2 - x, (min_z + max_z) / 2 - z)
}

type Resting = Parameters<typeof clampToBand>[0] &
  Pick<FlightState, keyof typeof AT_REST | 'targetPlayerRotation' | '_mouseHeightOffset' | 'playerObject'>

/**
 * Stops all motion listed in AT_REST and sets the heading to approach and the height within the
 * band. The rotation of the bird itself stays as it is.
 */
export function comeToRest(flight: Resting, heading: number, heightOffset: number): void {
  Object.assign(flight, AT_REST)
  flight.targetPlayerRotation = heading
  // NaN would pass through the clamp and spoil the height, so it becomes 0. An infinite offset
  // also becomes 0, not an end of the band.
  flight._mouseHeightOffset = clampToBand(flight, Number.isFinite(heightOffset) ? heightOffset : 0)
  // The bird carries a copy of the offset, which must match the flight's own.
  if (flight.playerObject) flight.playerObject.userData.mouseHeightOffset = flight._mouseHeightOffset
}

/** State of a bird at rest. The rhythm of its wings, its speeds, the terrain and the clocks are not part of it. */
const AT_REST = {
  rotationMomentum: 0,
  forwardMomentum: 0,
  bankAmount: 0,
  pitchAmount: 0,
  tiltAmount: 0,
  _bankVelocity: 0,
  _tiltVelocity: 0,
  _yawAnticipation: 0,
  _accelPitch: 0,
  _storedBankEnergy: 0,
  _turnImpulse: 0,
  _rawSteerInput: 0,
  _hoverTurnBlend: 0,
  _smoothedAltitudeIntentY: 0,
  _swoopPitch: 0,
  _prevBankSign: 0,
  _idleWobbleBlend: 0,
  _fastReleaseGlideTimer: 0,
  _ascentFlapBlend: 0,
  _glideIntentBlend: 0,
  _pulloutTimer: 0,
  _descentBiasPeak: 0,
  _swoopWingSetBlend: 0,
  _clapTimer: 0,
  _wingSweepBlend: 0,
  _brakeFlareBlend: 0,
  _flutterBlend: 0,
  _avoidanceSteerInput: 0,
  _avoidanceStuckTimer: 0,
  _avoidanceClimbAssist: 0,
  _avoidanceFallbackActive: false,
  _wasTurnNeutral: true,
  _wasMovingForward: false,
  _lastVelocityZ: null,
  _presentationSpeed: null,
  _visualPitchSmoothed: GameConstants.PLAYER.BASE_FORWARD_TILT,
  _rollTime: -1,
  _rollDir: 0,
  _rollPhase: 'none',
  _rollPhaseFrac: 0,
  _rollAngle: 0,
  _rollTuckBlend: 0,
  _rollSpinFrac: -1,
} as const satisfies Partial<FlightState>
