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
import { placeSoulmate, unplacedSoulmate, wander } from './wander'

const HOST_PROCESSED_CAP = 10_000
/** How many hit ids a snapshot carries to a new host. */
export const MIGRATION_HIT_ID_KEEP = 2000
const RECENT_HITS_CLEANUP_INTERVAL = 30_000 // ms
const MAX_RECENT_HIT_KEYS = 100 // per request
/** In how many sections recent hits are remembered. Further ones replace the oldest. */
const MAX_RECENT_SECTIONS = 1000
const SOULMATE_CATCH_RADIUS = 200 // units on the map; height doesn't matter
/** How often `soulmateUpdate` is repeated after the soulmate has been found, since such messages may get lost. */
const FOUND_REBROADCAST_LIMIT = 10
/** How long a new host waits for the players of the last one before it counts them as gone. */
const REJOIN_WINDOW = 30_000 // ms

export interface PlayerRecord extends Pose {
  score: number
  /** The player was in the game of the last host and hasn't sent anything to this one yet. */
  pendingRejoin?: boolean
}

interface RecentHit {
  hitId: string
  position: Vec3
  timestamp: number
}

/** Callbacks through which the authority sends its messages. */
export interface HostOutput {
  onBroadcast<Type extends keyof FromHost>(type: Type, message: FromHost[Type], except?: string): void
  onSendTo<Type extends keyof FromHost>(playerId: string, type: Type, message: FromHost[Type]): void
  /** Sends a player who enters the hits so far. Without it, they go out as one `gridHitDataSync`. */
  onSendHits?(playerId: string, sections: ReadonlyMap<string, SectionHitRecord>): void
}

export interface HostOptions extends HostOutput {
  city: CityId
  gameMode: GameMode
  sessionSeed?: number
}

const clockSeed = () => Date.now() & 0x7fffffff

/**
 * Decides what is true in a multiplayer game: where the players are, what they have hit and found, and where the
 * soulmate flies. It runs on the host's device or in a room of the server. Players' reports are checked, and invalid
 * ones ignored. The `playerId` of a report must come from the transport, never from the message.
 */
export class HostAuthority {
  readonly city: CityId
  readonly gameMode: GameMode
  readonly sessionSeed: number
  readonly worldBounds: WorldBounds
  readonly gridBounds: SectionRange

  readonly players = new Map<string, PlayerRecord>()
  /** Players who lost their connection to a running game. Their next move brings them back. */
  readonly _prunedPlayers = new Map<string, PlayerRecord>()
  readonly gridHitData = new Map<string, SectionHitRecord>()
  readonly processedHitIds = new RecentIds(HOST_PROCESSED_CAP)
  /** Hits of the last minutes by section key, the oldest first. */
  readonly recentHits = new Map<string, RecentHit[]>()
  /** Discovered landmarks by their reference on the map, "way/4002". */
  readonly landmarks = new Map<string, Landmark>()
  /** Whether two players have met in a find-each-other game. */
  gameOver = false
  soulmate: Soulmate = unplacedSoulmate()

  readonly #output: HostOutput
  readonly #timers = new Belongings()
  #random: Random
  #foundRebroadcasts = 0
  #lastTick = performance.now()

  constructor(options: HostOptions, snapshot?: HostSnapshot, ownId?: string) {
    this.#output = options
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

  /** Continues the game of an earlier host. `ownId` is the id of the player who hosts now. */
  static fromSnapshot(snapshot: HostSnapshot, output: HostOutput, ownId: string): HostAuthority {
    const { city, gameMode, sessionSeed } = snapshot
    return new HostAuthority({ ...output, city, gameMode, sessionSeed }, snapshot, ownId)
  }

  #restore(snapshot: HostSnapshot, ownId?: string): void {
    this.gameOver = snapshot.gameOver
    this.soulmate = snapshot.soulmate ? { ...snapshot.soulmate } : unplacedSoulmate()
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

  /** Handles a player's message of any type but `join`: sessions admit players themselves, through `addPlayer`. */
  receive(playerId: string, type: string, message: unknown): void {
    if (Object.hasOwn(HANDLERS, type)) HANDLERS[type as keyof typeof HANDLERS](this, playerId, message)
  }

  /** Adds a player and sends it the state of the game. A returning player keeps its position and score. */
  addPlayer(playerId: string): PlayerRecord {
    const { onSendTo, onBroadcast } = this.#output
    for (const [otherId, { x, y, z }] of this.players) {
      if (otherId !== playerId) onSendTo(playerId, 'playerJoined', { playerId: otherId, position: { x, y, z } })
    }
    const player = this.players.get(playerId) ??
      this._prunedPlayers.get(playerId) ?? { x: 0, y: 100, z: 0, rotation: 0, alt: 0, landed: false, seq: 0, score: 0 }
    delete player.pendingRejoin
    this.players.set(playerId, player)
    this._prunedPlayers.delete(playerId)
    if (this.#output.onSendHits) this.#output.onSendHits(playerId, this.gridHitData)
    else onSendTo(playerId, 'gridHitDataSync', { data: this.getGridHitDataSnapshot() })
    for (const landmark of this.landmarks.values()) onSendTo(playerId, 'landmarkDiscovered', landmark)
    for (const [id, { score }] of this.players) if (score) onSendTo(playerId, 'scoreUpdate', { playerId: id, score })
    const { x, y, z, score } = player
    onBroadcast('playerJoined', { playerId, position: { x, y, z } }, playerId)
    if (score) onBroadcast('scoreUpdate', { playerId, score }, playerId)
    return player
  }

  removePlayer(playerId: string): void {
    if (this.players.delete(playerId)) this.#output.onBroadcast('playerLeft', { playerId })
  }

  /** Removes a player who may come back, and keeps its record until then. */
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
    this.#output.onBroadcast('playerMoved', { playerId, ...move }, playerId)
  }

  handlePigeonHit(playerId: string, message: unknown): void {
    const hit = read(toHost, 'pigeonHit', message)
    const section = hit && this.isValidGridKey(hit.gridKey) && this.#countHit(hit)
    if (!section) return
    this.#output.onBroadcast('pigeonHit', { ...hit, ...section })
    const player = this.players.get(playerId)
    if (!player) return
    player.score++
    this.#output.onBroadcast('scoreUpdate', { playerId, score: player.score })
  }

  /** Returns the updated section, or null if the hit was counted before or the section has no pigeons left. */
  #countHit({ hitId, gridKey, position }: ToHost['pigeonHit']): SectionHitRecord | null {
    if (!this.processedHitIds.remember(hitId)) return null
    const section = this.#sectionOf(gridKey)
    if (section.pigeonsHit >= section.totalPigeons - this.soulmateReserve(gridKey)) return null
    section.pigeonsHit++
    const recent = this.recentHits.get(gridKey) ?? []
    this.recentHits.set(gridKey, recent)
    recent.push({ hitId, position, timestamp: Date.now() })
    if (recent.length > MultiplayerConfig.RECENT_HITS_PER_GRID) recent.shift()
    const [oldest] = this.recentHits.keys()
    if (this.recentHits.size > MAX_RECENT_SECTIONS) this.recentHits.delete(oldest)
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

  /** Pigeons of a section that ordinary hits can't count: 1 in the soulmate's section until it is found, else 0. */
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
    this.#output.onSendTo(playerId, 'recentHitsSync', { data })
  }

  handlePlayerCoo(playerId: string, message: unknown): void {
    const coo = read(toHost, 'playerCoo', message)
    if (coo) this.#output.onBroadcast('playerCooed', { playerId, ...coo }, playerId)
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
    this.#output.onBroadcast('soulmateFound', { playerId, position: { x, y, z } })
  }

  /** Removes the found soulmate from the pigeon count of its section. */
  recordSoulmateCatch(): void {
    const { gridKey } = this.soulmate
    const section = this.#sectionOf(gridKey)
    section.totalPigeons = sectionPigeonCount(gridKey)
    section.pigeonsHit = Math.min(section.pigeonsHit, section.totalPigeons)
    this.#output.onBroadcast('gridHitDataSync', { data: { [gridKey]: { ...section } } })
  }

  handlePlayerFound(finderId: string, message: unknown): void {
    const find = read(toHost, 'playerFound', message)
    if (!find || this.gameMode !== 'findEachOther' || this.gameOver) return
    const { targetPlayerId: foundId, position } = find
    const finder = this.players.get(finderId)
    const target = this.players.get(foundId)
    if (foundId === finderId || !findEachOtherProximityRule({ finder, target, cooPosition: position })) return
    this.gameOver = true
    this.#output.onBroadcast('playerFound', { finderId, foundId, position })
  }

  handleLandmarkDiscovered(playerId: string, message: unknown): void {
    const report = read(toHost, 'landmarkDiscovered', message)
    const landmark = report && this.#keepLandmark({ ...report, playerId })
    if (landmark) this.#output.onBroadcast('landmarkDiscovered', landmark)
  }

  /**
   * Records a discovered landmark under its name in the city's data, not the name that the player sent. Returns null if
   * it was discovered before or isn't in this city.
   */
  #keepLandmark({ osmRef, ...rest }: Landmark): Landmark | null {
    const name = getLandmarkOnMap(this.city, osmRef)
    if (!name || this.landmarks.has(osmRef)) return null
    const landmark = { ...rest, osmRef, name }
    this.landmarks.set(osmRef, landmark)
    return landmark
  }

  /** Moves and reports the soulmate. Background tabs run timers late, so one call may cover up to a second. */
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
    this.#output.onBroadcast('soulmateUpdate', {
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
