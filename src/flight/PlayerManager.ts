import {
  type AnimationAction,
  type AnimationClip,
  AnimationMixer,
  MathUtils,
  type Object3D,
  type PerspectiveCamera,
  type Scene,
  Vector3,
  type Vector3Like,
} from 'three'
import { cityManager } from '@/core/CityManager'
import { GameConstants } from '@/core/GameConstants'
import type { WorldFrame } from '@/core/tileMaths'
import { type WindReport, windSystem } from '@/core/wind'
import type { GameStore } from '@/state/store'
import type { WorldConfig } from '@/state/worldConfig'
import type { BuildingForcefield } from '@/world/collision/BuildingForcefield'
import { freeScene } from '@/world/tiles/freeTile'
import { fitModel, greyBox } from './bird/createBird'
import { PlayerObject } from './bird/PlayerObject'
import { type BirdBones, defaultPose, easePose, findBirdBones, poseBird, releasePose } from './bird/pose'
import { dressBird, type FeatherUniforms, skinOf } from './bird/skins'
import { CameraController } from './camera/CameraController'
import { avoidBuildings } from './collision/avoid'
import { CollisionOverlay } from './collision/CollisionOverlay'
import { resolveCollision } from './collision/resolve'
import type { SolidCity } from './collision/surroundings'
import type { FlightControls, FlightInput } from './controls'
import { beginFrame, newFrame } from './frame'
import { askForSwoop, clampToBand, moveInBand, pitchWithFlow, readClimb, smoothIntent } from './steps/altitude'
import { judgeSpeed, springBank, turnHeading } from './steps/banking'
import { poseModel, writeReadouts } from './steps/modelTransform'
import { followTargets, moveBird, stayInWorld } from './steps/motion'
import { choosePitch, settlePitch } from './steps/pitch'
import { shapeFeathers } from './steps/plumage'
import { chooseSpeed, feelAir } from './steps/speed'
import { followControls, gatherTurn } from './steps/steering'
import { followTerrain } from './steps/terrain'
import { advanceRoll, startTricks } from './steps/tricks'
import { beatWings } from './steps/wingBeat'
import { TrailManager } from './trail/TrailManager'
import * as tuning from './tuning'

type FlightStore = Pick<GameStore, 'activeSkin' | 'recordBarrelRoll'>
export type FlightWorld = Pick<WorldConfig, 'world' | 'heightmapNamespace' | keyof WorldFrame>

export interface Heightmaps {
  hasHeightmap(tile: string, namespace: string): boolean
  sampleHeightmapWorldWithConfig(x: number, z: number, world: FlightWorld): number
}

export interface PlayerOptions {
  useRuntimeDisplacement?: boolean // hills: no city has any yet
  heightmapManager?: Heightmaps | null
  cityGrid?: SolidCity | null
}

export interface PlayerWindReport extends WindReport {
  effect: number // on the bird's speed, units per second
  effectPercent: number // -60..100
  headwindIntensity: number // 0..1
}

type RollPhase = 'none' | 'windup' | 'roll' | 'recovery'

/**
 * The player's pigeon. One step a frame turns what the pilot wants into motion and pose; the bird keeps its height, only
 * its model rises and sinks in a band around it, and a deep dive raises the city instead.
 *
 * All state is here and open: the tuning tables are read afresh every frame and may be written while the game runs. The
 * work is in the step functions, in the order of `updatePlayer`.
 */
export class PlayerManager {
  controlConfig = { ...tuning.controlConfig }
  steering = { ...tuning.steering }
  speedFeel = { ...tuning.speedFeel }
  tricks = { ...tuning.tricks }
  pose = { ...defaultPose }
  modelVisual = { ...tuning.modelVisual }
  altitudeConfig = { ...tuning.altitudeConfig }
  altitudeFeel = { ...tuning.altitudeFeel }
  proximity = { ...tuning.proximity }
  avoidanceConfig = { ...tuning.avoidanceConfig }
  minPlayerSpeed: number = GameConstants.PLAYER.MIN_SPEED
  maxPlayerSpeed: number = GameConstants.PLAYER.MAX_SPEED
  playerAcceleration: number = GameConstants.PLAYER.ACCELERATION
  playerDeceleration: number = GameConstants.PLAYER.DECELERATION
  maxTiltAngle: number = GameConstants.PLAYER.MAX_TILT_ANGLE
  hoverSpeed = 4 // floor of the speed while braking
  speedSustainBase = 2.5 // always flown on top

  inputHandler: FlightControls | null = null
  cameraController: CameraController | null = null
  trailManager: TrailManager | null = null
  deltaTime: number = GameConstants.PERFORMANCE.DEFAULT_DELTA_TIME
  readonly _frame = newFrame()

  playerObject: PlayerObject | null = null
  playerModel: Object3D | null = null
  animations: AnimationClip[] = []
  activeSkin: string | null = null
  readonly _modelBasePosition = new Vector3()
  _baseModelScale: number | undefined
  readonly _tailSpeedUniform = { value: 0.5 } // 0 fanned out, 1 narrow
  readonly _iriTimeUniform = { value: 0 }
  readonly _iriMixUniform = { value: 1 }
  _tailHoldTime = 0

  mixer: AnimationMixer | null = null
  readonly animationActions: Record<string, AnimationAction | null> = { primary: null }
  animationState = 'primary'
  animationsEnabled = true
  lastAnimationChange = 0 // s, wall clock

  // Steering: left is positive
  rotationMomentum = 0
  forwardMomentum = 0
  turnSensitivity = 1
  _turnCeilingScale = 1
  _rawSteerInput = 0
  _turnImpulse = 0
  _wasTurnNeutral = true
  _hoverTurnBlend = 0
  _idleWobbleTime = 2 * Math.PI * Math.random()
  _idleWobbleBlend = 0
  targetPlayerRotation = 0 // never wrapped
  _yawAnticipation = 0
  _prevYawForRate: number | null = null

  // Bank: left wing down is negative
  bankAmount = 0
  _bankVelocity = 0
  tiltAmount = 0
  _tiltVelocity = 0
  _storedBankEnergy = 0
  _prevBankSign = 0
  readonly _bankWorldOffset = new Vector3()

  readonly targetPlayerVelocity = new Vector3(0, 0, GameConstants.PLAYER.DEFAULT_SPEED) // only z
  _presentationSpeed: number | null = null
  _wasMovingForward = false

  // Height in the band, positive above the base height
  _mouseHeightOffset = 0
  _autoplayAltitudeIntent: number | null = null
  _smoothedAltitudeIntentY = 0
  _swoopPitch = 0
  _prevAltProxy = 0
  _altFlowVel = 0
  _altFlowPitch = 0

  // Pitch: nose down is positive
  pitchAmount = 0
  _visualPitchSmoothed: number = GameConstants.PLAYER.BASE_FORWARD_TILT
  _accelPitch = 0
  _lastVelocityZ: number | null = null

  _rollTime = -1 // s, none: -1
  _rollDir = 0
  _rollPhase: RollPhase = 'none'
  _rollPhaseFrac = 0
  _rollAngle = 0
  _rollTuckBlend = 0
  _rollSpinFrac = -1
  _clapTimer = 0

  _glideSettings: tuning.GlideSettings | undefined
  _glideLocked = false
  _glideAmount = 0
  _glideOscillation = 0
  _glideIntentBlend = 0
  _wasGlideIntent = false
  _cycleTime = 0
  _isGlidePhase = false
  _nextFlapDuration = this._randomFlapDuration()
  _nextGlideDuration = this._randomGlideDuration()
  _bankedGlideTimer = 0
  _fastReleaseGlideTimer = 0
  _ascentFlapBlend = 0
  _descentBiasPeak = 0
  _pulloutTimer = 0
  _swoopWingSetBlend = 0
  _wingSweepBlend = 0
  _brakeFlareBlend = 0
  _flutterBlend = 0
  _flutterTime = 0 // s
  _poseBones: BirdBones | null = null

  // What the buildings do to the flight
  cityGrid: SolidCity | null
  readonly _nearbyForcefields: BuildingForcefield[] = []
  _avoidanceSteerInput = 0
  _avoidanceStuckTimer = 0
  _avoidanceFallbackActive = false
  _avoidanceClimbAssist = 0
  _deflectStrength = 0
  #collisionOverlay: CollisionOverlay | null = null

  windEnabled: boolean = GameConstants.WIND.ENABLED
  currentWindEffect = 0
  currentHeadwindIntensity = 0
  readonly #windReport = {} as PlayerWindReport

  readonly useRuntimeDisplacement: boolean
  readonly heightmapManager: Heightmaps | null
  smoothedTerrainHeight: number | null = null
  terrainHeightFast: number | null = null
  terrainHeightSlow: number | null = null
  smoothedSlopePitch = 0
  _cachedSlopePitch = 0

  constructor(
    readonly scene: Scene,
    readonly camera: PerspectiveCamera,
    readonly store: FlightStore | null,
    readonly worldConfig: FlightWorld,
    { useRuntimeDisplacement, heightmapManager = null, cityGrid = null }: PlayerOptions = {},
  ) {
    this.cityGrid = cityGrid
    if (new URLSearchParams(globalThis.location?.search).get('ffdebug') === '1') this.setCollisionDebugEnabled(true)
    this.useRuntimeDisplacement =
      useRuntimeDisplacement ?? cityManager.getCurrentConfig().terrain.useRuntimeDisplacement
    this.heightmapManager = heightmapManager
  }

  updatePlayer(input: FlightInput): void {
    const bird = this.playerObject
    if (!bird) return
    const frame = this._frame
    const dt = this.deltaTime
    beginFrame(frame, input, this.inputHandler, dt)

    frame.avoidance = this._computeObstacleAvoidanceInput(input)
    gatherTurn(this, frame)
    readClimb(this, frame)
    shapeFeathers(this, frame)
    this.cameraController?.setSlowDown(frame.braking)

    followControls(this, frame)
    judgeSpeed(this, bird, frame)
    springBank(this, frame)
    turnHeading(this, frame)
    startTricks(this, bird, frame)
    advanceRoll(this, dt)
    easePose(this, this._presentationSpeed ?? bird.velocity.z, frame.braking, dt)
    beatWings(this, bird, frame)

    choosePitch(this, frame)
    chooseSpeed(this, frame)
    followTargets(this, bird, dt)
    feelAir(this, bird, frame)

    const { x, z } = bird.position
    moveBird(this, bird, frame)
    this._resolveBuildingForcefieldPenetration(x, z)
    stayInWorld(this, bird)

    if (this.useRuntimeDisplacement) frame.pitch += followTerrain(this, bird, dt)
    moveInBand(this, frame)
    settlePitch(this, bird, frame)
    askForSwoop(this, dt)
    pitchWithFlow(this, frame)
    smoothIntent(this, frame)

    writeReadouts(this, bird, frame)
    poseModel(this, bird, bird.children[0], frame)
    this._wasMovingForward = frame.thrusting
  }

  _computeObstacleAvoidanceInput(input: FlightInput): number {
    return avoidBuildings(this, this.playerObject, input)
  }

  /** After a move from this place. True: the bird touched a building. */
  _resolveBuildingForcefieldPenetration(previousX: number, previousZ: number): boolean {
    if (!this.playerObject) return false
    const contact = resolveCollision(this, this.playerObject, previousX, previousZ)
    this.#collisionOverlay?.update(this, this.playerObject, this.deltaTime)
    return contact
  }

  /** Draws what is solid around the bird. Also with `?ffdebug=1` in the page's address. */
  setCollisionDebugEnabled(enabled: boolean): boolean {
    this.disposeCollisionDebugOverlay()
    if (enabled) this.#collisionOverlay = new CollisionOverlay(this.scene)
    console.info(
      `[CollisionDebug] ${enabled ? 'enabled' : 'disabled'} (red=active facade, blue=height-rejected facade, yellow=collision point)`,
    )
    return enabled
  }

  toggleCollisionDebug(): boolean {
    return this.setCollisionDebugEnabled(!this.#collisionOverlay)
  }

  disposeCollisionDebugOverlay(): void {
    this.#collisionOverlay?.dispose()
    this.#collisionOverlay = null
  }

  setDeltaTime(dt: number): void {
    this.deltaTime = dt
  }

  /** 1 as designed. */
  setTurnSensitivity(sensitivity: number): void {
    this.turnSensitivity = sensitivity > 0 ? sensitivity : 1
    this._turnCeilingScale = MathUtils.clamp(1 + (this.turnSensitivity - 1) * 0.6, 0.7, 1.3)
  }

  /** Between -1 (climb) and 1 (dive); without one the player's own controls count. */
  setAutoplayAltitudeIntent(intent: number | null = null): void {
    this._autoplayAltitudeIntent = intent
  }

  triggerWingClap(): void {
    this._clapTimer = Math.max(this._clapTimer, this.tricks.clapDuration)
  }

  setWindEnabled(enabled: boolean): void {
    this.windEnabled = enabled
    if (!enabled) this.currentWindEffect = 0
  }

  /** The same record every time: it is asked for every frame. */
  getWindInfo(): PlayerWindReport | null {
    if (!this.windEnabled) return null
    const report = Object.assign(this.#windReport, windSystem.getWindInfo())
    report.effect = this.currentWindEffect
    report.effectPercent = Math.round((this.currentWindEffect / GameConstants.WIND.MAX_EFFECT) * 100)
    report.headwindIntensity = this.currentHeadwindIntensity
    return report
  }

  getPlayerObject(): PlayerObject | null {
    return this.playerObject
  }

  getCameraController(): CameraController | null {
    return this.cameraController
  }

  getTrailManager(): TrailManager | null {
    return this.trailManager
  }

  getMouseHeightOffset(): number {
    return this._mouseHeightOffset
  }

  getSwoopPitch(): number {
    return this._swoopPitch
  }

  getTerrainHeightAt(x: number, z: number): number {
    if (!this.useRuntimeDisplacement || !this.heightmapManager) return 0
    return this.heightmapManager.sampleHeightmapWorldWithConfig(x, z, this.worldConfig)
  }

  setCityGrid(cityGrid: SolidCity | null): void {
    this.cityGrid = cityGrid
  }

  setInputHandler(inputHandler: FlightControls): void {
    this.inputHandler = inputHandler
    this.cameraController?.setInputHandler(inputHandler)
  }

  setPlayerModel(model: Object3D | null, animations: AnimationClip[] = []): void {
    this.playerModel = model
    this.animations = animations
  }

  async createPlayer({ position }: { position: Vector3Like }): Promise<void> {
    this.activeSkin ??= this.store?.activeSkin ?? null
    const bird = new PlayerObject(position.y)
    this.playerObject = bird
    if (this.playerModel) {
      fitModel(this.playerModel)
      this._modelBasePosition.copy(this.playerModel.position)
      bird.add(this.playerModel)
      this.#startClip(this.playerModel)
    } else {
      console.warn('Player model not loaded, using fallback cube for Player 1')
      bird.add(greyBox())
    }
    bird.position.set(position.x - 20, position.y, position.z)
    this.#standOnTerrain(bird)
    this.scene.add(bird)

    this.trailManager = new TrailManager(this.scene, GameConstants.TRAIL.MAX_LENGTH)
    this.trailManager.createPlayerTrail()
    this.reapplyPlayerSkin()

    this.cameraController = new CameraController(this.camera, bird)
    const { x, y, z } = GameConstants.CAMERA.INITIAL_POSITION
    this.camera.position.set(x, y, z)
    this.camera.lookAt(bird.position)
  }

  /** The bird and its trail leave the scene. */
  dispose(): void {
    this.disposeCollisionDebugOverlay()
    this.trailManager?.dispose()
    if (!this.playerObject) return
    freeScene(this.playerObject)
    this.playerObject.removeFromParent()
  }

  /** Shows with the next `createPlayer` or `reapplyPlayerSkin`. */
  setActiveSkin(id: string | null): void {
    this.activeSkin = id
  }

  reapplyPlayerSkin(): void {
    const skin = skinOf(this.activeSkin)
    if (this.playerModel) dressBird(this.playerModel, skin, this.#feathers)
    this.trailManager?.setColor(skin.trailColor)
  }

  setIridescenceEnabled(enabled: boolean): void {
    this._iriMixUniform.value = enabled ? 1 : 0
  }

  /** Draws the bird smaller close to the roofs. */
  setProximityScale(scale: number): void {
    const model = this.playerObject?.children[0]
    if (!model) return
    this._baseModelScale ??= model.scale.x
    model.scale.setScalar(this._baseModelScale * scale)
  }

  setAnimationsEnabled(enabled: boolean): void {
    this.animationsEnabled = enabled
  }

  updateAnimations(): void {
    if (!this.mixer || !this._poseBones || !this.animationsEnabled) return
    releasePose(this._poseBones)
    this.mixer.update(this.deltaTime)
    poseBird(this, this._poseBones, this.inputHandler?.getFlightLookOffset?.().x ?? 0, this.deltaTime)
  }

  changeAnimation(name: string): void {
    const next = this.animationActions[name]
    if (name === this.animationState || !next) return
    const { CROSSFADE_DURATION } = GameConstants.ANIMATION
    this.animationActions[this.animationState]?.fadeOut(CROSSFADE_DURATION)
    next.reset().fadeIn(CROSSFADE_DURATION).play()
    this.animationState = name
    this.lastAnimationChange = Date.now() / 1000
  }

  /** Puts the bird on a spawn point, within the world. */
  snapToWorldPosition(x: number, z: number, { snapCamera = true } = {}): void {
    const bird = this.playerObject
    if (!bird) return
    const { min_x, max_x, min_z, max_z } = this.worldConfig.world
    if (!Number.isFinite(bird.userData.baseHeight)) bird.userData.baseHeight = bird.position.y
    bird.position.set(MathUtils.clamp(x, min_x, max_x), bird.userData.baseHeight, MathUtils.clamp(z, min_z, max_z))
    this.#standOnTerrain(bird)
    if (snapCamera) this.cameraController?.snapToTarget()
  }

  /** Brings the flight to rest after position and heading were set from outside, as by a loaded game. */
  syncLoadedState(heading: number, { mouseHeightOffset = 0 } = {}): void {
    Object.assign(this, AT_REST)
    this.targetPlayerRotation = heading
    this._mouseHeightOffset = clampToBand(this, Number.isFinite(mouseHeightOffset) ? mouseHeightOffset : 0)
    if (this.playerObject) this.playerObject.userData.mouseHeightOffset = this._mouseHeightOffset
  }

  /** Seconds of the next spell of beating, and of gliding. */
  _randomFlapDuration(): number {
    return 6 + 5 * Math.random()
  }

  _randomGlideDuration(): number {
    return 1.8 + 2.2 * Math.random()
  }

  get #feathers(): FeatherUniforms {
    return {
      tailSpeedFactor: this._tailSpeedUniform,
      iriTime: this._iriTimeUniform,
      iriMix: this._iriMixUniform,
    }
  }

  #startClip(model: Object3D): void {
    if (this.animations.length === 0) return
    this.mixer = new AnimationMixer(model)
    this._poseBones = findBirdBones(model)
    this.animationActions.primary = this.mixer.clipAction(this.animations[0]).play()
    this.lastAnimationChange = Date.now() / 1000
  }

  #standOnTerrain({ position }: PlayerObject): void {
    if (!this.useRuntimeDisplacement) return
    const height = this.getTerrainHeightAt(position.x, position.z)
    position.y += height
    this.smoothedTerrainHeight = this.terrainHeightFast = this.terrainHeightSlow = height
    this.smoothedSlopePitch = this._cachedSlopePitch = 0
  }
}

/** Rhythm of the wings, speeds, terrain and clocks run on. */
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
} as const satisfies Partial<PlayerManager>
