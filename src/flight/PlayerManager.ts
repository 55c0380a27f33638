import type { AnimationClip, Object3D, PerspectiveCamera, Scene, Vector3Like } from 'three'
import { cityManager } from '@/core/CityManager'
import { freeScene } from '@/world/tiles/freeTile'
import { easePose } from './bird/pose'
import { avoidBuildings } from './collision/avoid'
import { CollisionOverlay } from './collision/CollisionOverlay'
import { resolveCollision } from './collision/resolve'
import type { FlightControls, FlightInput } from './controls'
import { FlightState } from './FlightState'
import { beginFrame, newFrame } from './frame'
import { findLanding } from './landing'
import type { LandingCandidate } from './landingPlace'
import type { FlightStore, FlightWorld, Heightmaps, SolidCity } from './neighbours'
import { comeToRest, enterScene, faceMiddle, moveBirdTo } from './placement'
import { askForSwoop, moveInBand, pitchWithFlow, readClimb, smoothIntent } from './steps/altitude'
import { animateBird, crossfade } from './steps/animation'
import { chooseTurnSpeed, springBank, turnHeading } from './steps/banking'
import { poseModel, scaleModel, writeReadouts } from './steps/modelTransform'
import { followTargets, moveBird, stayInWorld } from './steps/motion'
import { choosePitch, settlePitch } from './steps/pitch'
import { shapeFeathers, wearSkin } from './steps/plumage'
import { applyWindAndDive, chooseSpeed } from './steps/speed'
import { followControls, gatherTurn, scaleTurns } from './steps/steering'
import { followTerrain, terrainHeight } from './steps/terrain'
import { advanceRoll, startTricks } from './steps/tricks'
import { beatWings } from './steps/wingBeat'
import { type PlayerWindReport, reportWind } from './windReport'

export interface PlayerOptions {
  useRuntimeDisplacement?: boolean // whether the city has hills; none has yet
  heightmapManager?: Heightmaps | null
  cityGrid?: SolidCity | null
}

/**
 * The player's pigeon. Its state is in `FlightState`, and the work is done by functions that name the fields they need.
 * The methods of this class that such functions call may be replaced while the game runs.
 */
export class PlayerManager extends FlightState {
  readonly useRuntimeDisplacement: boolean
  readonly heightmapManager: Heightmaps | null
  readonly _frame = newFrame()
  readonly #windReport = {} as PlayerWindReport
  readonly #collisionOverlay: CollisionOverlay

  constructor(
    readonly scene: Scene,
    readonly camera: PerspectiveCamera,
    readonly store: FlightStore | null,
    readonly worldConfig: FlightWorld,
    { useRuntimeDisplacement, heightmapManager = null, cityGrid = null }: PlayerOptions = {},
  ) {
    super()
    this.useRuntimeDisplacement =
      useRuntimeDisplacement ?? cityManager.getCurrentConfig().terrain.useRuntimeDisplacement
    this.heightmapManager = heightmapManager
    this.cityGrid = cityGrid
    this.#collisionOverlay = new CollisionOverlay(scene)
  }

  /**
   * Moves and poses the bird for one frame. The bird itself keeps its height: only its model rises and sinks in a band
   * around it, and a deep dive raises the city instead.
   */
  updatePlayer(input: FlightInput): void {
    const { playerObject: bird, deltaTime: dt, _frame: frame } = this
    if (!bird) return
    beginFrame(frame, input, this.inputHandler, dt)

    frame.avoidance = this._computeObstacleAvoidanceInput(input)
    gatherTurn(this, frame)
    readClimb(this, frame)
    shapeFeathers(this, frame)
    this.cameraController?.setSlowDown(frame.braking)

    followControls(this, frame)
    chooseTurnSpeed(this, bird, frame)
    springBank(this, frame)
    turnHeading(this, frame)
    startTricks(this, bird, frame)
    advanceRoll(this, dt)
    easePose(this, this._presentationSpeed ?? bird.velocity.z, frame.braking, dt)
    beatWings(this, bird, frame)

    choosePitch(this, frame)
    chooseSpeed(this, frame)
    followTargets(this, bird, dt)
    applyWindAndDive(this, bird, frame)

    const { x, z } = bird.position
    moveBird(this, bird, frame)
    this._resolveBuildingForcefieldPenetration(x, z)
    this.#collisionOverlay.update(this, bird)
    stayInWorld(this, bird)

    followTerrain(this, bird, frame)
    moveInBand(this, frame)
    settlePitch(this, bird, frame)
    askForSwoop(this, dt)
    pitchWithFlow(this, frame)
    smoothIntent(this, frame)

    writeReadouts(this, bird, frame)
    poseModel(this, bird, bird.children[0], frame)
    this._wasMovingForward = frame.thrusting
  }

  /** Steering that avoids the buildings ahead, -0.9..0.9; positive turns left. */
  _computeObstacleAvoidanceInput(input: FlightInput): number {
    return avoidBuildings(this, this.playerObject, input)
  }

  /** Keeps the bird out of buildings after its move from this position. Returns whether it touched one. */
  _resolveBuildingForcefieldPenetration(previousX: number, previousZ: number): boolean {
    return resolveCollision(this, this.playerObject, previousX, previousZ)
  }

  getTerrainHeightAt(x: number, z: number): number {
    return terrainHeight(this, x, z)
  }

  triggerWingClap(): void {
    this._clapTimer = Math.max(this._clapTimer, this.tricks.clapDuration)
  }

  /** A roof ahead on which the diving bird can land. Call it once a frame: it counts the time between two searches. */
  getLandingCandidate(): LandingCandidate | null {
    return findLanding(this)
  }

  changeAnimation(name: string): void {
    crossfade(this, name)
  }

  updateAnimations(): void {
    animateBird(this)
  }

  setPlayerModel(model: Object3D | null, animations: AnimationClip[] = []): void {
    this.playerModel = model
    this.animations = animations
  }

  async createPlayer({ position }: { position: Vector3Like }): Promise<void> {
    enterScene(this, position)
  }

  /** Removes the bird and its trail from the scene and frees them. */
  dispose(): void {
    this.disposeCollisionDebugOverlay()
    this.trailManager?.dispose()
    if (!this.playerObject) return
    freeScene(this.playerObject)
    this.playerObject.removeFromParent()
  }

  /** Puts the bird at this position, or at the nearest one within the world. */
  snapToWorldPosition(x: number, z: number, { snapCamera = true } = {}): void {
    moveBirdTo(this, x, z)
    if (snapCamera) this.cameraController?.snapToTarget()
  }

  /** Turns the bird at once towards the middle of the world, where most of a city stands. */
  faceMiddle(): void {
    faceMiddle(this)
  }

  /** Brings the flight to rest after position and heading were set from outside, as by a loaded game. */
  syncLoadedState(heading: number, { mouseHeightOffset = 0 } = {}): void {
    comeToRest(this, heading, mouseHeightOffset)
  }

  /** Chooses the skin. It shows after the next `createPlayer` or `reapplyPlayerSkin`. */
  setActiveSkin(id: string | null): void {
    this.activeSkin = id
  }

  reapplyPlayerSkin(): void {
    wearSkin(this)
  }

  setIridescenceEnabled(enabled: boolean): void {
    this._iriMixUniform.value = enabled ? 1 : 0
  }

  /** Scales the model, which is drawn smaller close to the roofs. 1 is full size. */
  setProximityScale(scale: number): void {
    scaleModel(this, scale)
  }

  setAnimationsEnabled(enabled: boolean): void {
    this.animationsEnabled = enabled
  }

  setDeltaTime(dt: number): void {
    this.deltaTime = dt
  }

  /** The player's setting of how readily the bird turns, 1 by default. */
  setTurnSensitivity(sensitivity: number): void {
    scaleTurns(this, sensitivity)
  }

  /** Vertical input of the autopilot, from -1 (climb) to 1 (dive). Without one the player's own controls count. */
  setAutoplayAltitudeIntent(intent: number | null = null): void {
    this._autoplayAltitudeIntent = intent
  }

  /** The wind and its effect on the bird; null while wind is off. Returns the same record every time. */
  getWindInfo(): PlayerWindReport | null {
    return reportWind(this, this.#windReport)
  }

  setInputHandler(inputHandler: FlightControls): void {
    this.inputHandler = inputHandler
    this.cameraController?.setInputHandler(inputHandler)
  }

  getMouseHeightOffset(): number {
    return this._mouseHeightOffset
  }

  getSwoopPitch(): number {
    return this._swoopPitch
  }

  disposeCollisionDebugOverlay(): void {
    this.#collisionOverlay.dispose()
  }
}
