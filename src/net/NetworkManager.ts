import type { CityId } from '@/core/cities/types'
import type { Vec3 } from '@/core/cities/values'
import { setHitIdSession } from '@/core/hitIds'
import { i18n } from '@/i18n/i18n'
import { type FromHost, fromHost, type GameMode, read, type ToHost } from './messages'
import { HANDLERS } from './receive'
import { SessionState } from './SessionState'

/** Rounds metres to centimetres, which makes position messages a third shorter. */
const inCentimetres = (metres: number) => Math.round(metres * 100) / 100

/**
 * One player's connection to a multiplayer game. Each subclass uses another transport. The lobby opens or joins the
 * game. Players report what they do to the host, and the host tells all players what has changed.
 */
export abstract class NetworkManager extends SessionState {
  readonly #cityKnown: Promise<CityId | null>
  #resolveCity: (city: CityId | null) => void = () => {}

  constructor() {
    super()
    this.#cityKnown = new Promise((resolve) => {
      this.#resolveCity = resolve
    })
  }

  /** Opens a game and resolves with the code that others type to join. Rejects with a `message` for the player. */
  abstract createLobby(options: { city: CityId; gameMode: GameMode }): Promise<string>
  abstract joinLobby(code: string): Promise<void>
  /** Starts the game for all players. Does nothing unless this player is the host. */
  broadcastGameStart(): void {
    if (!this.isHost) return
    this._gameStarted = true
    this.freezeDisplayNames()
    this.sendGameStart()
  }
  /** Tells the other players that the game starts. */
  protected abstract sendGameStart(): void
  /** Sends a message to the host. Does nothing while no host is connected. */
  protected abstract report<Type extends keyof ToHost>(type: Type, message: ToHost[Type]): void

  /** Leaves the game and closes all connections. */
  dispose(): void {
    this.isConnected = false
    this.#resolveCity(null)
  }

  // Reports of this player's own actions

  sendPosition(x: number, y: number, z: number, rotation: number, landed = false, alt = 0): void {
    if (!this.isConnected) return
    const place = { x: inCentimetres(x), y: inCentimetres(y), z: inCentimetres(z) }
    this.ownPose = { ...place, rotation: inCentimetres(rotation), seq: ++this.seq, landed, alt: inCentimetres(alt) }
    this.report('playerMove', this.ownPose)
  }

  sendCoo(position: Vec3, radius: number): void {
    if (this.isConnected) this.report('playerCoo', { position, radius, seq: ++this.seq })
  }

  sendPigeonHit(hitId: string, gridKey: string, position: Vec3): void {
    if (this.isConnected) this.report('pigeonHit', { hitId, gridKey, position })
  }

  sendSoulmateFound(position: Vec3): void {
    if (this.isConnected) this.report('soulmateFound', { position })
  }

  sendPlayerFound(targetPlayerId: string, position: Vec3): void {
    if (this.isConnected) this.report('playerFound', { targetPlayerId, position })
  }

  requestRecentHits(gridKeys: string[]): void {
    if (this.isConnected) this.report('recentHitsRequest', { gridKeys })
  }

  sendLandmarkDiscovered(osmRef: string, name: string, { x, z }: { x: number; z: number }): void {
    if (this.isConnected) this.report('landmarkDiscovered', { osmRef, name, position: { x, z } })
  }

  // Messages from the host

  /** Checks a message from the host, since any player may be the host, and applies it if it is valid. */
  protected receive(type: string, message: unknown): void {
    if (!Object.hasOwn(fromHost, type)) return
    const checked = read(fromHost, type as keyof FromHost, message)
    if (checked) this.apply(type as keyof FromHost, checked as never)
  }

  protected apply<Type extends keyof FromHost>(type: Type, message: FromHost[Type]): void {
    HANDLERS[type]?.(this, message)
  }

  /** Repeats all that has happened so far through the callbacks. Call it once the game has set them. */
  flushPendingEvents(): void {
    for (const [playerId, { x, y, z }] of this.remotePlayers) {
      this.onPlayerJoined?.({ playerId, position: { x, y, z } })
    }
    for (const [playerId, score] of this.scores) this.onScoreUpdate?.({ playerId, score })
    this.onGridHitDataSync?.({ data: Object.fromEntries(this.gridHitData) })
    for (const landmark of this.landmarks.values()) this.onLandmarkDiscovered?.(landmark)
    if (this.soulmate) this.onSoulmateUpdate?.(this.soulmate)
    if (this.find) this.onPlayerFound?.(this.find)
  }

  // Players, their names and the city

  /** Sets this player's id, which stays the same when the host changes. */
  protected setPlayerId(playerId: string): void {
    if (this.playerId !== playerId) setHitIdSession(playerId)
    this.playerId = playerId
    this.registerPlayer(playerId)
  }

  setCity(city: CityId): void {
    this.city = city
    this.#resolveCity(city)
  }

  /** Resolves with the city of the game, or with null when it is still unknown after `timeout` milliseconds. */
  async waitForCity(timeout = 10_000): Promise<CityId | null> {
    const tooLate = new Promise<null>((resolve) => setTimeout(resolve, timeout, null))
    return this.city ?? Promise.race([this.#cityKnown, tooLate])
  }

  registerPlayer(playerId: string): void {
    this.knownPlayerIds.add(playerId)
  }

  unregisterPlayer(playerId: string): void {
    this.knownPlayerIds.delete(playerId)
  }

  /** Ids of all players, in the same order on every player's device. */
  protected sortedPlayerIds(): string[] {
    return [...this.knownPlayerIds].sort()
  }

  /** Fixes the numbers in the players' names ("Player 2"), so that they stay when somebody leaves. */
  freezeDisplayNames(): void {
    for (const [index, playerId] of this.sortedPlayerIds().entries()) {
      if (!this._frozenNames.has(playerId)) this._frozenNames.set(playerId, index + 1)
    }
  }

  /** Name of a player on the screen: "You", "Player 2", or "Player a1b2c3" for an unknown one. */
  getDisplayName(playerId?: string | null, isLocal = false): string {
    const { t } = i18n.global
    if (isLocal || (playerId && playerId === this.playerId)) return t('serverEventLog.you')
    const place = playerId && (this._frozenNames.get(playerId) ?? this.sortedPlayerIds().indexOf(playerId) + 1)
    return t('serverEventLog.player', { id: place || playerId?.slice(0, 6) || '???' })
  }
}
