import type { CityId } from '@/core/cities/types'
import type { Vec3 } from '@/core/cities/values'
import { setHitIdSession } from '@/core/hitIds'
import { i18n } from '@/i18n/i18n'
import { type FromHost, fromHost, type GameMode, read, type ToHost } from './messages'
import { HANDLERS } from './receive'
import { SessionState } from './SessionState'

/** Centimetres are enough for a bird, and a third shorter on their way. */
const inCentimetres = (metres: number) => Math.round(metres * 100) / 100

/**
 * A game with others, whatever carries its messages. The lobby opens or joins one, the game plays in it: players report
 * what they do, and the host answers all of them with what is true.
 */
export abstract class NetworkManager extends SessionState {
  readonly #cityKnown: Promise<CityId | null>
  #tellCity: (city: CityId | null) => void = () => {}

  constructor() {
    super()
    this.#cityKnown = new Promise((resolve) => {
      this.#tellCity = resolve
    })
  }

  /** Resolves with the code that others type. Failures say in `message` what players should know. */
  abstract createLobby(options: { city: CityId; gameMode: GameMode }): Promise<string>
  abstract joinLobby(code: string): Promise<void>
  /** Only a host's does anything. */
  abstract broadcastGameStart(): void
  /** Tells the host, and does nothing while there is none. */
  protected abstract report<Type extends keyof ToHost>(type: Type, message: ToHost[Type]): void

  /** Ends everything. */
  dispose(): void {
    this.isConnected = false
    this.#tellCity(null)
  }

  // What this player does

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

  // What the host says

  /** Any player may be the host, so nothing is taken as it comes. */
  protected receive(type: string, message: unknown): void {
    if (!Object.hasOwn(fromHost, type)) return
    const checked = read(fromHost, type as keyof FromHost, message)
    if (checked) this.take(type as keyof FromHost, checked as never)
  }

  protected take<Type extends keyof FromHost>(type: Type, message: FromHost[Type]): void {
    HANDLERS[type]?.(this, message)
  }

  /** The game has filled its slots: it hears what has happened so far. */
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

  // Who plays, and where

  /** For as long as this session lasts, whoever hosts it. */
  protected introduce(playerId: string): void {
    if (this.playerId !== playerId) setHitIdSession(playerId)
    this.playerId = playerId
    this.registerPlayer(playerId)
  }

  learnCity(city: CityId): void {
    this.city = city
    this.#tellCity(city)
  }

  /** Null when nobody has named it by then. */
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

  /** In the same order for everybody. */
  protected sortedPlayerIds(): string[] {
    return [...this.knownPlayerIds].sort() // by character codes
  }

  /** From now on the numbers stay. */
  freezeDisplayNames(): void {
    for (const [index, playerId] of this.sortedPlayerIds().entries()) {
      if (!this._frozenNames.has(playerId)) this._frozenNames.set(playerId, index + 1)
    }
  }

  /** "You", "Player 2", or "Player a1b2c3" for somebody unknown. */
  getDisplayName(playerId?: string | null, isLocal = false): string {
    const { t } = i18n.global
    if (isLocal || (playerId && playerId === this.playerId)) return t('serverEventLog.you')
    const place = playerId && (this._frozenNames.get(playerId) ?? this.sortedPlayerIds().indexOf(playerId) + 1)
    return t('serverEventLog.player', { id: place || playerId?.slice(0, 6) || '???' })
  }
}
