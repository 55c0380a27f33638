import { type Camera, Group, MathUtils, Object3D, type Scene } from 'three'
import { Belongings } from '@/core/Belongings'
import type { Vec3 } from '@/core/cities/values'
import { type GameEvents, gameEvents } from '@/core/EventBus'
import { GameConstants } from '@/core/GameConstants'
import { wrapAngle } from '@/core/maths'
import { TrailManager } from '@/flight/trail/TrailManager'
import { CooEffectManager } from '../coo/CooEffectManager'
import { beatRemoteWings, leanBird, type RemoteFlight, startRemoteFlight } from './flightAnimation'
import { type BirdModel, keepModel, RemoteBird, whiten } from './RemoteBird'

/** Distance from its reported position at which a bird jumps there instead of flying. */
const SNAP_DISTANCE = 150
/** Time without reports after which a bird fades out. */
const STALE_AFTER_MS = 10_000
const STALE_FADE_MS = 2000
/** Time without reports after which a bird stops moving its wings. */
const ANIMATE_WITHIN_MS = 5000

interface RemotePlayer extends Vec3 {
  readonly bird: RemoteBird
  readonly flight: RemoteFlight
  readonly trail: TrailManager | null
  rotation: number
  alt: number
  /** The bird sits on a roof, where it is hidden. */
  landed: boolean
  /** Position and direction as last reported. */
  target: Omit<GameEvents['remotePlayerMoved'], 'playerId'>
  lastUpdateAt: number
  coo: CooEffectManager | null
}

interface Options {
  camera: Camera
  /** Model of the player's own bird, before its first flight. */
  model: BirdModel | null
  enableTrails: boolean
  /** Distance from the camera up to which birds are opaque. */
  fadeEndDistance?: number
  /** Distance from the camera from which birds are invisible. */
  fadeStartDistance?: number
}

const flying = { getInputState: () => ({ movingBackward: false }) }

/** Shows the other players: as birds that move smoothly between reported positions, with trails and coos. */
export class RemotePlayerManager {
  readonly remotePlayers = new Map<string, RemotePlayer>()
  /** How far this player's dive raises the city, and the other players with it. */
  citySwoopOffset = 0
  readonly #model: BirdModel | null
  readonly #trails = new Group()
  readonly #emitter = new Object3D()
  readonly #disposables = new Belongings()
  #scale = 1
  #frame = 0

  constructor(
    readonly scene: Scene,
    readonly options: Options,
  ) {
    this.#model = options.model && keepModel(options.model)
    scene.add(this.#trails)
    this.#disposables.onDispose(() => this.#trails.removeFromParent())
    this.#disposables.onDispose(
      gameEvents.on('playerJoined', ({ playerId, position }) => this.#add(playerId, position)),
    )
    this.#disposables.onDispose(gameEvents.on('playerLeft', ({ playerId }) => this.#remove(playerId)))
    this.#disposables.onDispose(gameEvents.on('remotePlayerMoved', (move) => this.#aim(move)))
    this.#disposables.onDispose(gameEvents.on('remotePlayerCooed', (coo) => this.#startCoo(coo)))
  }

  #add(playerId: string, { x, y, z }: Vec3): void {
    if (this.remotePlayers.has(playerId)) return
    const bird = new RemoteBird(this.#model, playerId)
    bird.scale.setScalar(this.#scale)
    this.scene.add(bird)
    const trail = this.options.enableTrails ? new TrailManager(this.#trails, GameConstants.TRAIL.MAX_LENGTH) : null
    trail?.createPlayerTrail()
    this.remotePlayers.set(playerId, {
      bird,
      trail,
      flight: startRemoteFlight(),
      x,
      y,
      z,
      rotation: 0,
      alt: 0,
      landed: false,
      target: { x, y, z, rotation: 0, alt: 0, seq: 0, landed: false },
      lastUpdateAt: performance.now(),
      coo: null,
    })
  }

  #aim({ playerId, ...pose }: GameEvents['remotePlayerMoved']): void {
    const player = this.remotePlayers.get(playerId)
    if (!player || pose.seq <= player.target.seq) return
    if (player.target.seq === 0) player.alt = pose.alt
    player.target = pose
    player.lastUpdateAt = performance.now()
  }

  /** Shows the rings of another player's coo. It hits none of this player's pigeons and doesn't distort the picture. */
  #startCoo({ playerId, radius }: GameEvents['remotePlayerCooed']): void {
    const player = this.remotePlayers.get(playerId)
    if (!player) return
    player.coo ??= new CooEffectManager(this.scene)
    player.coo.startCooing(player.bird, radius || GameConstants.COO.BASE_RADIUS)
  }

  update(dt: number): void {
    const now = performance.now()
    this.#frame++
    this.#trails.position.y = this.citySwoopOffset
    let index = 0
    for (const player of this.remotePlayers.values()) {
      const { bird, flight } = player
      const hasJumped = glide(player, Math.min(10 * dt, 1))
      const height = player.y + player.alt
      bird.position.set(player.x, height + this.citySwoopOffset, player.z)
      const silence = now - player.lastUpdateAt
      const opacity = this.#nearness(bird) * MathUtils.clamp(1 - (silence - STALE_AFTER_MS) / STALE_FADE_MS, 0, 1)
      bird.fade(opacity)
      bird.visible = !player.target.landed && opacity > 0.01
      if (hasJumped) player.trail?.clear()
      if ((this.#frame + index++) % 2) this.#drawTrail(player, height, opacity)

      place.x = player.x
      place.z = player.z
      place.height = height
      place.rotation = player.rotation
      leanBird(flight, place, dt, hasJumped, bird.rotation)
      if (bird.visible && bird.beat && silence < ANIMATE_WITHIN_MS) {
        beatRemoteWings(flight, bird.beat, dt)
        bird.moveWings(dt)
      }
      player.coo?.updateCooEffect(bird, dt, this.options.camera)
    }
  }

  /** 1 for a bird close to the camera, 0 for one far away. */
  #nearness(bird: RemoteBird): number {
    const { camera, fadeEndDistance = 500, fadeStartDistance = 900 } = this.options
    return 1 - MathUtils.smoothstep(camera.position.distanceTo(bird.position), fadeEndDistance, fadeStartDistance)
  }

  #drawTrail({ trail, bird, x, z }: RemotePlayer, height: number, opacity: number): void {
    if (!bird.visible) trail?.clear()
    if (!bird.visible || !trail?.playerTrail) return
    this.#emitter.position.set(x, height, z)
    this.#emitter.rotation.y = bird.rotation.y
    trail.updatePlayerTrail(this.#emitter, flying)
    trail.playerTrail.material.opacity = GameConstants.TRAIL.OPACITY * opacity
  }

  /** Sets the size of the birds: smaller while the camera is close to the player's own bird. */
  setProximityScale(scale: number): void {
    if (scale === this.#scale) return
    this.#scale = scale
    for (const { bird } of this.remotePlayers.values()) bird.scale.setScalar(scale)
  }

  getMesh(playerId: string): Object3D | null {
    return this.remotePlayers.get(playerId)?.bird ?? null
  }

  applyFoundVisual(playerId: string): void {
    const bird = this.getMesh(playerId)
    if (bird) whiten(bird)
  }

  applyFoundVisualToMesh(bird: Object3D): void {
    whiten(bird)
  }

  #remove(playerId: string): void {
    const player = this.remotePlayers.get(playerId)
    player?.bird.dispose()
    player?.trail?.dispose()
    player?.coo?.dispose()
    this.remotePlayers.delete(playerId)
  }

  dispose(): void {
    this.#disposables.dispose()
    for (const playerId of this.remotePlayers.keys()) this.#remove(playerId)
  }
}

const place = { x: 0, z: 0, height: 0, rotation: 0 }

/**
 * Moves a player by `share` of the way to the reported position. True if the bird has jumped there at once, because it
 * was too far away, has landed or taken off.
 */
function glide(player: RemotePlayer, share: number): boolean {
  const { target } = player
  const x = target.x - player.x
  const y = target.y - player.y
  const z = target.z - player.z
  const hasJumped = target.landed !== player.landed || x ** 2 + y ** 2 + z ** 2 > SNAP_DISTANCE ** 2
  const part = hasJumped ? 1 : share
  player.landed = target.landed
  player.x += x * part
  player.y += y * part
  player.z += z * part
  player.alt += (target.alt - player.alt) * part
  player.rotation += wrapAngle(target.rotation - player.rotation) * part
  return hasJumped
}
