import { getLandmarkOnMap } from '@/core/cities'
import type { Vec3 } from '@/core/cities/values'
import { gameEvents } from '@/core/EventBus'
import type { GameStore } from '@/state/store'
import { MultiplayerConfig } from './MultiplayerConfig'
import type { NetworkManager } from './NetworkManager'
import { RecentIds } from './RecentIds'
import type { SessionState } from './SessionState'

const SEEN_CAP = 5000

interface Surroundings<Section> {
  getLocalPlayerPosition(): Vec3
  /** All loaded sections by their key, "12,-7". */
  getGridSections(): ReadonlyMap<string, Section>
  /** Marks a pigeon of the section as hit, because another player has hit one at `position`. */
  applyLiveHit(section: Section, position: Vec3): void
}

/** The callbacks through which the session tells the game what has happened. */
type Slots = Partial<Pick<SessionState, Extract<keyof SessionState, `on${string}`>>>

/** Between one player's game and its session: tells the host what happens here, and the game what the host decides. */
export class NetworkAuthority<Section> {
  /** Ids of the hits that this game already shows, including this player's own. */
  readonly seenHitIds = new RecentIds(SEEN_CAP)
  lastPositionSendTime = Number.NEGATIVE_INFINITY
  /** Scores of the other players in the game, by player id. */
  readonly remotePlayerScores = new Map<string, number>()
  readonly #unsubscribers: (() => void)[]
  readonly #slots: Slots

  constructor(
    readonly store: GameStore,
    readonly networkManager: NetworkManager,
    readonly surroundings: Surroundings<Section>,
  ) {
    this.#unsubscribers = this.#hearGame()
    this.#slots = this.#hearSession()
  }

  #hearGame() {
    const { networkManager: session } = this
    return [
      gameEvents.on('pigeonHit', ({ hitId, gridKey, position, isSoulmate }) => {
        if (isSoulmate) return
        this.seenHitIds.remember(hitId)
        session.sendPigeonHit(hitId, gridKey, position)
      }),
      gameEvents.on('soulmateFound', ({ position, playerId }) => {
        if (!playerId) session.sendSoulmateFound(position) // finds with an id come from the session
      }),
      gameEvents.on('playerCoo', ({ position, radius }) => session.sendCoo(position, radius)),
      gameEvents.on('playerFoundLocal', ({ targetPlayerId, position }) =>
        session.sendPlayerFound(targetPlayerId, position),
      ),
    ]
  }

  #hearSession(): Slots {
    const { networkManager: session, store } = this
    const slots: Slots = {}
    const isLocal = (playerId: string) => playerId === session.playerId

    slots.onPlayerJoined = (player) => {
      if (this.remotePlayerScores.has(player.playerId)) return // the host has changed, nobody has come
      this.remotePlayerScores.set(player.playerId, 0)
      gameEvents.emit('playerJoined', player)
    }
    slots.onPlayerLeft = (player) => {
      if (this.remotePlayerScores.delete(player.playerId)) gameEvents.emit('playerLeft', player)
    }
    slots.onPlayerMoved = (move) => gameEvents.emit('remotePlayerMoved', move)
    slots.onPlayerCooed = (coo) => gameEvents.emit('remotePlayerCooed', coo)

    slots.onPigeonHit = ({ hitId, gridKey, position, totalPigeons, pigeonsHit }) => {
      const counted = { gridKey, totalPigeons, pigeonsHit }
      store.updateGridHitData(counted)
      gameEvents.emit('gridHitDataUpdated', counted)
      const section = this.surroundings.getGridSections().get(gridKey)
      const isNew = this.seenHitIds.remember(hitId)
      if (section && isNew && this.#isNear(position)) this.surroundings.applyLiveHit(section, position)
    }
    slots.onGridHitDataSync = ({ data }) => {
      for (const [gridKey, section] of Object.entries(data)) store.updateGridHitData({ gridKey, ...section })
    }
    slots.onRecentHitsSync = ({ data }) => {
      for (const [gridKey, hits] of Object.entries(data)) {
        const section = this.surroundings.getGridSections().get(gridKey)
        if (!section) continue // a section asks for its hits when it loads
        for (const { hitId, position } of hits) {
          if (this.seenHitIds.remember(hitId)) this.surroundings.applyLiveHit(section, position)
        }
      }
    }

    slots.onScoreUpdate = ({ playerId, score }) => {
      const isLocalPlayer = isLocal(playerId)
      const before = isLocalPlayer ? store.currentScore : (this.remotePlayerScores.get(playerId) ?? 0)
      if (isLocalPlayer) store.setCurrentScore(score)
      else this.remotePlayerScores.set(playerId, score)
      gameEvents.emit('scoreChanged', { playerId, score, delta: score - before, isLocalPlayer })
    }
    slots.onSoulmateUpdate = (soulmate) => gameEvents.emit('soulmateUpdate', soulmate)
    slots.onSoulmateFound = ({ playerId, position }) => {
      const isLocalPlayer = isLocal(playerId)
      if (isLocalPlayer) store.setHasFoundSoulmate(true)
      gameEvents.emit('soulmateFound', { position, playerId, isLocalPlayer })
    }
    slots.onPlayerFound = (find) => {
      const isFinderLocalPlayer = isLocal(find.finderId)
      gameEvents.emit('playerFound', { ...find, isFinderLocalPlayer, isFoundLocalPlayer: isLocal(find.foundId) })
    }
    slots.onLandmarkDiscovered = ({ osmRef, position, playerId }) => {
      const name = getLandmarkOnMap(store.currentCity, osmRef) // any player may be the host
      if (!name) return
      const isLocalPlayer = isLocal(playerId)
      gameEvents.emit('landmarkDiscoveredRemote', { osmRef, name, position, playerId, isLocalPlayer })
    }
    Object.assign(session, slots)
    return slots
  }

  #isNear({ x, z }: Vec3): boolean {
    const bird = this.surroundings.getLocalPlayerPosition()
    return (x - bird.x) ** 2 + (z - bird.z) ** 2 <= MultiplayerConfig.LIVE_HIT_RADIUS ** 2
  }

  /** Sends this player's position, at most once per `POSITION_SYNC_INTERVAL`. May be called in every frame. */
  sendPosition(x: number, y: number, z: number, rotation: number, landed = false, alt = 0): void {
    const now = performance.now()
    if (now - this.lastPositionSendTime < MultiplayerConfig.POSITION_SYNC_INTERVAL) return
    this.lastPositionSendTime = now
    this.networkManager.sendPosition(x, y, z, rotation, landed, alt)
  }

  requestRecentHits(gridKeys: string[]): void {
    this.networkManager.requestRecentHits(gridKeys)
  }

  dispose(): void {
    for (const unsubscribe of this.#unsubscribers) unsubscribe()
    for (const slot of Object.keys(this.#slots) as (keyof Slots)[]) this.networkManager[slot] = null
  }
}
