import { type AnimationAction, AnimationMixer, Group, type Object3D, type Scene, Vector3 } from 'three'
import { Belongings } from '@/core/Belongings'
import { GameConstants } from '@/core/GameConstants'
import { clamp, mix } from '@/core/maths'
import { fitModel } from '@/flight/bird/createBird'
import { materialsOf, meshesOf } from '@/flight/bird/skins'
import { TrailManager } from '@/flight/trail/TrailManager'
import { readModel } from '@/render/models'
import { bankShare, flyAlong, restingDove, speedShare } from './doveMotion'
import { moveWings, restingWings } from './doveWings'
import { dressDove } from './dressDove'

const MODEL = './models/new_pigeon/skinny-test-2.glb'
/** Size compared to the player's bird. */
const SIZE = 0.6
/** Where the dove appears, as seen by the player's bird: to its right, a little above and behind. */
const START = new Vector3(-4, 1, -2)
/** How often loading the model is tried. */
const MOST_TRIES = 3
/** How far the body hangs below the point around which it banks. */
const PENDULUM = 5
const UP = new Vector3(0, 1, 0)
/** Input for the trail of a dove, which never brakes. */
const ONWARD = { getInputState: () => ({ movingBackward: false }) }

/** Shows the soulmate once it has been found: as a white dove that flies along with the player. */
export class SoulmateDoveManager {
  isLoading = false
  /** Null until the dove has loaded. */
  dove: Group | null = null
  readonly flight = restingDove()
  readonly wings = restingWings()
  readonly trail: TrailManager

  readonly #disposables = new Belongings()
  readonly #uniforms = { tailSpeedFactor: { value: 0.5 }, iriTime: { value: 0 } }
  readonly #modelPlace = new Vector3()
  #mixer: AnimationMixer | null = null
  #beat: AnimationAction | null = null
  #tries = 0
  #isHidden = false
  #isOver = false

  constructor(readonly scene: Scene) {
    this.trail = this.#disposables.keep(new TrailManager(scene, 40))
    this.trail.setGeometrySettings({ radialSegments: 3, radiusScale: 0.22, minPointSpacing: 0.5 })
    this.trail.birdSize = SIZE
    this.trail.strength = 0.7
  }

  isSpawned(): boolean {
    return this.dove !== null
  }

  /** Loads the dove and places it beside a bird. It may be called in every frame, and never rejects. */
  async spawn(position: Vector3, yaw: number): Promise<void> {
    if (this.isLoading || this.dove || this.#tries === MOST_TRIES) return
    this.isLoading = true
    this.#tries++
    try {
      const { scene: model, animations } = await readModel(MODEL)
      if (this.#isOver) return free(model)
      this.#disposables.onDispose(() => free(model))
      fitDove(model)
      dressDove(model, this.#uniforms)
      this.#modelPlace.copy(model.position)
      this.#mixer = new AnimationMixer(model)
      if (animations.length) this.#beat = this.#mixer.clipAction(animations[0]).play()
      this.trail.createPlayerTrail()
      this.#start(new Group().add(model), position, yaw)
    } catch (error) {
      console.error('Failed to spawn soulmate dove:', error)
    } finally {
      this.isLoading = false
    }
  }

  /** Passes the wind's effect on the player's speed to the trail. */
  setWindBoost(effect: number, maxEffect: number): void {
    this.trail.setWindBoost(effect, maxEffect)
  }

  /** Moves the dove. Call once per frame, with the position and direction of the player's bird. */
  update(position: Vector3, yaw: number, dt: number): void {
    const { dove, flight, wings } = this
    if (!dove || this.#isHidden) return
    flyAlong(flight, position, yaw, dt)
    this.#mixer?.update(dt)
    if (this.#beat) moveWings(wings, this.#beat, bankShare(flight), speedShare(flight), dt)
    const { tailSpeedFactor, iriTime } = this.#uniforms
    iriTime.value += dt
    tailSpeedFactor.value = mix(tailSpeedFactor.value, clamp(flight.currentVelocity.length() / 12, 0, 1), 5 * dt)
    this.#pose(dove)
    this.trail.updatePlayerTrail(dove, ONWARD)
  }

  /** Hides or shows the dove. Hiding it also clears its trail. */
  setHidden(hidden: boolean): void {
    this.#isHidden = hidden
    if (this.dove) this.dove.visible = !hidden
    if (hidden) this.trail.clear()
  }

  dispose(): void {
    this.#isOver = true
    this.dove?.removeFromParent()
    this.dove = null
    this.#mixer?.stopAllAction()
    this.#disposables.dispose()
  }

  #start(dove: Group, position: Vector3, yaw: number): void {
    const { flight } = this
    flight.yaw = yaw
    flight.position.copy(START).applyAxisAngle(UP, yaw).add(position)
    flight.smoothedTargetPosition.copy(flight.position)
    dove.visible = !this.#isHidden
    this.dove = dove
    this.#pose(dove)
    this.scene.add(dove)
  }

  #pose(dove: Group): void {
    const { position, yaw, pitchAmount, _yawAnticipation, bankAmount, _elapsedTime } = this.flight
    dove.position.copy(position)
    dove.rotation.y = yaw
    const [model] = dove.children
    model.rotation.set(pitchAmount, _yawAnticipation, bankAmount)
    model.position.copy(this.#modelPlace)
    model.position.x -= PENDULUM * Math.sin(bankAmount)
    const bob = 0.35 * Math.sin(2 * Math.PI * 1.2 * _elapsedTime) * (1 - bankShare(this.flight))
    model.position.y += bob - PENDULUM * (1 - Math.cos(bankAmount))
  }
}

function fitDove(model: Object3D): void {
  for (const mesh of meshesOf(model)) mesh.geometry.computeVertexNormals()
  fitModel(model)
  const { MODEL_Y_OFFSET } = GameConstants.PLAYER
  model.position.y -= MODEL_Y_OFFSET
  model.position.multiplyScalar(SIZE)
  model.position.y += MODEL_Y_OFFSET
  model.scale.multiplyScalar(SIZE)
}

function free(model: Object3D): void {
  for (const { geometry } of meshesOf(model)) geometry.dispose()
  for (const material of materialsOf(model)) material.dispose()
}
