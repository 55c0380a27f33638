import { Belongings } from '@/core/Belongings'
import { getCityConfig, getLandmarkOnMap } from '@/core/cities'
import type { CityId } from '@/core/cities/types'
import type { Vec3 } from '@/core/cities/values'
import {
  gridRangeForBounds,
  type SectionHitRecord,
  type SectionRange,
  sectionPigeonCount,
  type WorldBounds,
} from '@/core/GridCoverage'
import { createSeededRng, type Random } from '@/core/prng'
import { parseSectionKey } from '@/core/tileMaths'
import { findEachOtherProximityRule } from '../findRule'
import { MultiplayerConfig } from '../MultiplayerConfig'
import {
  type FromHost,
  type GameMode,
  type HostSnapshot,
  type Landmark,
  type Pose,
  read,
  type Soulmate,
  type ToHost,
  toHost,
} from '../messages'
import { RecentIds } from '../RecentIds'
import { nowhere, placeSoulmate, wander } from './wander'

const HOST_PROCESSED_CAP = 10_000
/** Of them, so many go with a game that changes hands. */
export const MIGRATION_HIT_ID_KEEP = 2000
const RECENT_HITS_CLEANUP_INTERVAL = 30_000 // ms
const MAX_RECENT_HIT_KEYS = 100 // a request
const SOULMATE_CATCH_RADIUS = 200 // units, whatever the height
/** How often everybody hears that the soulmate has been found: such messages may get lost. */
const FOUND_REBROADCAST_LIMIT = 10
/** Who has not come along to a new host by then has left. */
const REJOIN_WINDOW = 30_000 // ms

export interface PlayerRecord extends Pose {
  score: number
  /** Played under the last host, and has not been heard of since. */
  pendingRejoin?: boolean
}

interface RecentHit {
  hitId: string
  position: Vec3
  timestamp: number
}

/** Everything the host says goes through here. */
export interface HostVoice {
  onBroadcast<Type extends keyof FromHost>(type: Type, message: FromHost[Type], except?: string): void
  onSendTo<Type extends keyof FromHost>(playerId: string, type: Type, message: FromHost[Type]): void
}

export interface HostOptions extends HostVoice {
  city: CityId
  gameMode: GameMode
  sessionSeed?: number
}

const clockSeed = () => Date.now() & 0x7fffffff

/**
 * What is true in a game of several players: where they are, what they have hit and found, and where the soulmate flies.
 * It runs with the player who opened the game, or in a room of the server. Players report, it judges; what makes no sense
 * is dropped without a word. The sender's id always comes from the transport.
 */
export class HostAuthority {
  readonly city: CityId
  readonly gameMode: GameMode
  readonly sessionSeed: number
  readonly worldBounds: WorldBounds
  readonly gridBounds: SectionRange

  readonly players = new Map<string, PlayerRecord>()
  /** Those who were lost in a running game. Their next move brings them back. */
  readonly _prunedPlayers = new Map<string, PlayerRecord>()
  readonly gridHitData = new Map<string, SectionHitRecord>()
  readonly processedHitIds = new RecentIds(HOST_PROCESSED_CAP)
  /** By section, the oldest first. */
  readonly recentHits = new Map<string, RecentHit[]>()
  /** The discovered ones, by their reference on the map. */
  readonly landmarks = new Map<string, Landmark>()
  /** Players who look for one another: two have met. */
  gameOver = false
  soulmate: Soulmate = nowhere()

  readonly #voice: HostVoice
  readonly #timers = new Belongings()
  #random: Random
  #foundRebroadcasts = 0
  #lastTick = performance.now()

  constructor(options: HostOptions, snapshot?: HostSnapshot, ownId?: string) {
    this.#voice = options
    this.city = options.city
    this.gameMode = options.gameMode
    this.sessionSeed = options.sessionSeed ?? clockSeed()
    this.worldBounds = getCityConfig(this.city).world.bounds
    this.gridBounds = gridRangeForBounds(this.worldBounds)
    this.#random = createSeededRng(snapshot ? clockSeed() : this.sessionSeed)
    if (snapshot) this.#restore(snapshot, ownId)
    else if (this.gameMode === 'soulmate') this.soulmate = placeSoulmate(this.gridBounds, this.#random)
    if (this.gameMode === 'soulmate') {
      this.#every(MultiplayerConfig.SOULMATE_SYNC_INTERVAL, () => this.#moveSoulmate())
    }
    this.#every(RECENT_HITS_CLEANUP_INTERVAL, () => this.cleanupOldHits())
  }

  /** The game of a host who has left, from what its players know. */
  static fromSnapshot(snapshot: HostSnapshot, voice: HostVoice, ownId: string): HostAuthority {
    const { city, gameMode, sessionSeed } = snapshot
    return new HostAuthority({ ...voice, city, gameMode, sessionSeed }, snapshot, ownId)
  }

  #restore(snapshot: HostSnapshot, ownId?: string): void {
    this.gameOver = snapshot.gameOver
    this.soulmate = snapshot.soulmate ? { ...snapshot.soulmate } : nowhere()
    for (const { playerId, ...player } of snapshot.players) {
      this.players.set(playerId, playerId === ownId ? player : { ...player, pendingRejoin: true })
    }
    for (const [key, section] of Object.entries(snapshot.gridHitData)) this.gridHitData.set(key, { ...section })
    for (const hitId of snapshot.processedHitIds) this.processedHitIds.remember(hitId)
    for (const landmark of snapshot.landmarks) this.#keepLandmark(landmark)
    const window = setTimeout(() => this.#pruneAbsent(), REJOIN_WINDOW)
    this.#timers.onDispose(() => clearTimeout(window))
  }

  serialize(): HostSnapshot {
    return {
      city: this.city,
      gameMode: this.gameMode,
      sessionSeed: this.sessionSeed,
      gameOver: this.gameOver,
      players: [...this.players].map(([playerId, { pendingRejoin: _, ...player }]) => ({ playerId, ...player })),
      gridHitData: this.getGridHitDataSnapshot(),
      processedHitIds: [...this.processedHitIds].slice(-MIGRATION_HIT_ID_KEEP),
      landmarks: [...this.landmarks.values()],
      soulmate: { ...this.soulmate },
    }
  }

  /** A message of a player. Only the session lets players in. */
  receive(playerId: string, type: string, message: unknown): void {
    if (Object.hasOwn(HANDLERS, type)) HANDLERS[type as keyof typeof HANDLERS](this, playerId, message)
  }

  /** Welcomes a player, and tells all that has happened. Whoever is known keeps place and score. */
  addPlayer(playerId: string): PlayerRecord {
    const { onSendTo, onBroadcast } = this.#voice
    for (const [otherId, { x, y, z }] of this.players) {
      if (otherId !== playerId) onSendTo(playerId, 'playerJoined', { playerId: otherId, position: { x, y, z } })
    }
    const player = this.players.get(playerId) ??
      this._prunedPlayers.get(playerId) ?? { x: 0, y: 100, z: 0, rotation: 0, alt: 0, landed: false, seq: 0, score: 0 }
    delete player.pendingRejoin
    this.players.set(playerId, player)
    this._prunedPlayers.delete(playerId)
    onSendTo(playerId, 'gridHitDataSync', { data: this.getGridHitDataSnapshot() })
    for (const landmark of this.landmarks.values()) onSendTo(playerId, 'landmarkDiscovered', landmark)
    for (const [id, { score }] of this.players) if (score) onSendTo(playerId, 'scoreUpdate', { playerId: id, score })
    const { x, y, z, score } = player
    onBroadcast('playerJoined', { playerId, position: { x, y, z } }, playerId)
    if (score) onBroadcast('scoreUpdate', { playerId, score }, playerId)
    return player
  }

  removePlayer(playerId: string): void {
    if (this.players.delete(playerId)) this.#voice.onBroadcast('playerLeft', { playerId })
  }

  /** Has gone, and may come back. */
  prunePlayer(playerId: string): void {
    const player = this.players.get(playerId)
    if (player) this._prunedPlayers.set(playerId, player)
    this.removePlayer(playerId)
  }

  #pruneAbsent(): void {
    for (const [playerId, { pendingRejoin }] of this.players) if (pendingRejoin) this.prunePlayer(playerId)
  }

  _reinstatePrunedPlayer(playerId: string): PlayerRecord | undefined {
    return this._prunedPlayers.has(playerId) ? this.addPlayer(playerId) : undefined
  }

  handlePlayerMove(playerId: string, message: unknown): void {
    const move = read(toHost, 'playerMove', message)
    const player = move && (this.players.get(playerId) ?? this._reinstatePrunedPlayer(playerId))
    if (!player) return
    delete player.pendingRejoin
    if (move.seq <= player.seq) return
    Object.assign(player, move)
    this.#voice.onBroadcast('playerMoved', { playerId, ...move }, playerId)
  }

  handlePigeonHit(playerId: string, message: unknown): void {
    const hit = read(toHost, 'pigeonHit', message)
    const section = hit && this.isValidGridKey(hit.gridKey) && this.#countHit(hit)
    if (!section) return
    this.#voice.onBroadcast('pigeonHit', { ...hit, ...section })
    const player = this.players.get(playerId)
    if (!player) return
    player.score++
    this.#voice.onBroadcast('scoreUpdate', { playerId, score: player.score })
  }

  /** Null: counted before, or all pigeons of its section are. */
  #countHit({ hitId, gridKey, position }: ToHost['pigeonHit']): SectionHitRecord | null {
    if (!this.processedHitIds.remember(hitId)) return null
    const section = this.#sectionOf(gridKey)
    if (section.pigeonsHit >= section.totalPigeons - this.soulmateReserve(gridKey)) return null
    section.pigeonsHit++
    const recent = this.recentHits.get(gridKey) ?? []
    this.recentHits.set(gridKey, recent)
    recent.push({ hitId, position, timestamp: Date.now() })
    if (recent.length > MultiplayerConfig.RECENT_HITS_PER_GRID) recent.shift()
    return section
  }

  #sectionOf(gridKey: string): SectionHitRecord {
    let section = this.gridHitData.get(gridKey)
    if (!section) {
      section = { totalPigeons: this.totalForGrid(gridKey), pigeonsHit: 0 }
      this.gridHitData.set(gridKey, section)
    }
    return section
  }

  /** One pigeon of its section is the soulmate, until it is found: coos alone don't count it. */
  soulmateReserve(gridKey: string): 0 | 1 {
    const { gameMode, soulmate } = this
    return gameMode === 'soulmate' && !soulmate.found && soulmate.gridKey === gridKey ? 1 : 0
  }

  totalForGrid(gridKey: string): number {
    return sectionPigeonCount(gridKey) + this.soulmateReserve(gridKey)
  }

  isValidGridKey(gridKey: string): boolean {
    const { gx, gz } = parseSectionKey(gridKey)
    const { minGX, maxGX, minGZ, maxGZ } = this.gridBounds
    return gx >= minGX && gx <= maxGX && gz >= minGZ && gz <= maxGZ
  }

  getGridHitDataSnapshot(): Record<string, SectionHitRecord> {
    return Object.fromEntries([...this.gridHitData].map(([key, section]) => [key, { ...section }]))
  }

  cleanupOldHits(): void {
    const oldest = Date.now() - MultiplayerConfig.RECENT_HITS_TTL
    for (const [key, hits] of this.recentHits) {
      while (hits.length > 0 && hits[0].timestamp < oldest) hits.shift()
      if (hits.length === 0) this.recentHits.delete(key)
    }
  }

  handleRecentHitsRequest(playerId: string, message: unknown): void {
    const request = read(toHost, 'recentHitsRequest', message)
    if (!request) return
    const data: FromHost['recentHitsSync']['data'] = {}
    for (const key of request.gridKeys.slice(0, MAX_RECENT_HIT_KEYS)) {
      const hits = this.recentHits.get(key as string)
      if (hits) data[key as string] = hits.map(({ hitId, position }) => ({ hitId, position }))
    }
    this.#voice.onSendTo(playerId, 'recentHitsSync', { data })
  }

  handlePlayerCoo(playerId: string, message: unknown): void {
    const coo = read(toHost, 'playerCoo', message)
    if (coo) this.#voice.onBroadcast('playerCooed', { playerId, ...coo }, playerId)
  }

  handleSoulmateFound(playerId: string, message: unknown): void {
    const { soulmate } = this
    const report = read(toHost, 'soulmateFound', message)
    const player = this.players.get(playerId)
    if (!report || !player || this.gameMode !== 'soulmate' || soulmate.found) return
    const isNear = (place: Vec3 | null) =>
      place && Math.hypot(place.x - soulmate.x, place.z - soulmate.z) <= SOULMATE_CATCH_RADIUS
    if (!isNear(player) && !isNear(report.position)) return
    this.recordSoulmateCatch()
    soulmate.found = true
    soulmate.foundBy = playerId
    const { x, y, z } = report.position ?? soulmate
    this.#voice.onBroadcast('soulmateFound', { playerId, position: { x, y, z } })
  }

  /** It was one more pigeon of its section, and has gone. */
  recordSoulmateCatch(): void {
    const { gridKey } = this.soulmate
    const section = this.#sectionOf(gridKey)
    section.totalPigeons = sectionPigeonCount(gridKey)
    section.pigeonsHit = Math.min(section.pigeonsHit, section.totalPigeons)
    this.#voice.onBroadcast('gridHitDataSync', { data: { [gridKey]: { ...section } } })
  }

  handlePlayerFound(finderId: string, message: unknown): void {
    const find = read(toHost, 'playerFound', message)
    if (!find || this.gameMode !== 'findEachOther' || this.gameOver) return
    const { targetPlayerId: foundId, position } = find
    const finder = this.players.get(finderId)
    const target = this.players.get(foundId)
    if (foundId === finderId || !findEachOtherProximityRule({ finder, target, cooPosition: position })) return
    this.gameOver = true
    this.#voice.onBroadcast('playerFound', { finderId, foundId, position })
  }

  handleLandmarkDiscovered(playerId: string, message: unknown): void {
    const report = read(toHost, 'landmarkDiscovered', message)
    const landmark = report && this.#keepLandmark({ ...report, playerId })
    if (landmark) this.#voice.onBroadcast('landmarkDiscovered', landmark)
  }

  /** Under the city's own name for it, whatever a player says. Null: it is known already, or not one of the city's. */
  #keepLandmark({ osmRef, ...rest }: Landmark): Landmark | null {
    const name = getLandmarkOnMap(this.city, osmRef)
    if (!name || this.landmarks.has(osmRef)) return null
    const landmark = { ...rest, osmRef, name }
    this.landmarks.set(osmRef, landmark)
    return landmark
  }

  /** Ten times a second, or once where the browser rests: then in one larger step. */
  #moveSoulmate(): void {
    const { soulmate } = this
    const now = performance.now()
    const steps = Math.min(
      10,
      Math.max(1, Math.round((now - this.#lastTick) / MultiplayerConfig.SOULMATE_SYNC_INTERVAL)),
    )
    this.#lastTick = now
    if (!soulmate.found) wander(soulmate, this.worldBounds, this.#random, steps / 10)
    else if (this.#foundRebroadcasts++ >= FOUND_REBROADCAST_LIMIT) return
    const { x, y, z, velocityX, velocityZ, ...rest } = soulmate
    this.#voice.onBroadcast('soulmateUpdate', {
      ...rest,
      position: { x, y, z },
      velocity: { x: velocityX, z: velocityZ },
    })
  }

  #every(interval: number, act: () => void): void {
    const timer = setInterval(act, interval)
    this.#timers.onDispose(() => clearInterval(timer))
  }

  dispose(): void {
    this.#timers.dispose()
  }
}

type Handler = (host: HostAuthority, playerId: string, message: unknown) => void

const HANDLERS = {
  leave: (host, playerId) => host.removePlayer(playerId),
  playerMove: (host, playerId, message) => host.handlePlayerMove(playerId, message),
  pigeonHit: (host, playerId, message) => host.handlePigeonHit(playerId, message),
  playerCoo: (host, playerId, message) => host.handlePlayerCoo(playerId, message),
  soulmateFound: (host, playerId, message) => host.handleSoulmateFound(playerId, message),
  playerFound: (host, playerId, message) => host.handlePlayerFound(playerId, message),
  recentHitsRequest: (host, playerId, message) => host.handleRecentHitsRequest(playerId, message),
  landmarkDiscovered: (host, playerId, message) => host.handleLandmarkDiscovered(playerId, message),
} satisfies Record<Exclude<keyof ToHost, 'join'>, Handler> // sessions let players in
