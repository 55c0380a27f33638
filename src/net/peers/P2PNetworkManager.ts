import type { CityId } from '@/core/cities/types'
import { windSystem } from '@/core/wind'
import { HostAuthority, type HostOutput } from '../host/HostAuthority'
import { MultiplayerConfig } from '../MultiplayerConfig'
import type { FromHost, GameMode, HostSnapshot, ToHost, WireRecord } from '../messages'
import { NetworkManager } from '../NetworkManager'
import type { EndReason } from '../SessionState'
import { partsOf, randomGameKey } from './gameKey'
import { mergeSnapshots, ownView } from './migration'

const HOST_SNAPSHOT_INTERVAL = 10_000
/** Delay before a refused player is disconnected, so that the reason arrives. */
const REFUSAL_MS = 500
/** Pauses in milliseconds before each attempt to join a new host, which first has to open its room. */
const REJOIN_WAITS = [1500, 2000, 2000, 2000]
/** Pauses in milliseconds before each attempt to join a room that should be open already. */
const RETURN_WAITS = [0, 2000, 2000]
/** How long a player who has connected to a new host waits for its answer, in milliseconds. */
const WELCOME_MS = 5000

interface LobbyOptions {
  city: CityId
  gameMode: GameMode
  /** Only for a game that continues under a new host: the code that players see. */
  roomCode?: string
  restoreSnapshot?: HostSnapshot
}

/**
 * A game that one of its players hosts. The `HostAuthority` runs on that player's device, and the others send their
 * reports there. When the host leaves, another player takes over. Transports extend this class.
 */
export abstract class P2PNetworkManager extends NetworkManager {
  /** The rules of the game while this player hosts, else null. */
  hostAuthority: HostAuthority | null = null
  _hostPlayerId: string | null = null
  _originalRoomId: string | null = null
  _migrationCount = 0
  _cachedHostSnapshot: HostSnapshot | null = null
  #gameKey = randomGameKey()
  #isMigrating = false
  /** Whether the peer that was joined has yet to prove that it hosts this game. Until then its messages are ignored. */
  #isHostUnverified = false
  #isDisposed = false
  /** Called when a host admits this player, or refuses it with a reason. */
  #onWelcome: ((refusal?: string) => void) | null = null
  #snapshots: ReturnType<typeof setInterval> | undefined
  /** Ids of refused players who are still connected. Their messages are ignored. */
  readonly #refused = new Set<string>()

  /** Makes the id by which the other players know this one. */
  protected abstract generatePlayerId(): string | Promise<string>
  /** Opens a room and resolves with its code, which is `name` if given. */
  protected abstract createTransportLobby(name?: string): Promise<string>
  /** Connects to the host of a room and resolves with the room's code. */
  protected abstract joinTransportLobby(code: string): Promise<string>
  /** Closes every connection. */
  protected abstract leaveTransportLobby(): Promise<void>
  protected abstract sendToHost(record: WireRecord): void
  protected abstract sendToPeer(playerId: string, record: WireRecord): void
  protected abstract broadcastToAllPeers(record: WireRecord, except?: string): void
  protected abstract disconnectPeer(playerId: string): void

  async createLobby({ city, gameMode, roomCode, restoreSnapshot }: LobbyOptions): Promise<string> {
    if (!restoreSnapshot) windSystem.resetLocal()
    this.isHost = true
    this.gameMode = gameMode
    this.setCity(city)
    this.setPlayerId(this.playerId ?? (await this.generatePlayerId()))
    const roomId = await this.#enter(() => this.createTransportLobby(roomCode && this.#roomNameOf(roomCode)), roomCode)
    this.startHosting(restoreSnapshot)
    return roomId
  }

  async joinLobby(code: string): Promise<void> {
    if (!this.playerId) windSystem.resetLocal()
    this.isHost = false
    this.setPlayerId(this.playerId ?? (await this.generatePlayerId()))
    const isBack = this.#isMigrating
    this.#isHostUnverified = isBack
    await this.#enter(() => this.joinTransportLobby(isBack ? this.#roomNameOf(code) : code), isBack ? code : undefined)
    this.sendToHost({ type: 'join', playerId: this.playerId, gameKey: partsOf(this.#gameKey).player })
  }

  /**
   * The name under which the transport finds a room. The first room's name is its code. Those of later hosts also
   * contain a part of the game's key, so that only players of this game know them.
   */
  #roomNameOf(roomCode: string): string {
    return roomCode === this._originalRoomId ? roomCode : `${roomCode}-${partsOf(this.#gameKey).room}`
  }

  /** Opens or joins a room. `roomCode` is the code that players see, if it differs from the transport's name. */
  async #enter(open: () => Promise<string>, roomCode?: string): Promise<string> {
    const name = await open()
    const roomId = roomCode ?? name
    if (this.#isDisposed) {
      await this.leaveTransportLobby()
      throw new Error('The player has left.')
    }
    this.roomId = roomId
    this._originalRoomId ??= roomId
    this.isConnected = true
    return roomId
  }

  async leaveLobby(): Promise<void> {
    this.#stopHosting()
    this.isConnected = this.isHost = false
    this.roomId = null
    this.remotePlayers.clear()
    this.knownPlayerIds.clear()
    await this.leaveTransportLobby()
  }

  override dispose(): void {
    this.#isDisposed = true
    this.#stopHosting()
    super.dispose()
    void this.leaveTransportLobby().catch((error) => console.warn('[P2P] Leaving failed:', error))
  }

  // Hosting

  /** Makes this player the host, of a new game or of the one in `snapshot`. */
  protected startHosting(snapshot?: HostSnapshot): void {
    const { city, gameMode, playerId } = this
    if (!city || !playerId) return
    this.#stopHosting()
    this.isHost = true
    this._hostPlayerId = playerId
    const output: HostOutput = {
      onBroadcast: (type, message, except) => {
        this.broadcastToAllPeers({ type, ...message }, except)
        if (except !== playerId) this.apply(type, message)
      },
      onSendTo: (to, type, message) => {
        if (to === playerId) this.apply(type, message)
        else this.sendToPeer(to, { type, ...message })
      },
    }
    if (snapshot) this.hostAuthority = HostAuthority.fromSnapshot(snapshot, output, playerId)
    else {
      this.hostAuthority = new HostAuthority({ ...output, city, gameMode })
      this.hostAuthority.addPlayer(playerId)
    }
    this.#snapshots = setInterval(() => this.#broadcastSnapshot(), HOST_SNAPSHOT_INTERVAL)
  }

  #stopHosting(): void {
    clearInterval(this.#snapshots)
    this.hostAuthority?.dispose()
    this.hostAuthority = null
  }

  #broadcastSnapshot(): void {
    if (this.hostAuthority && this.hostAuthority.players.size > 1) {
      this.broadcastToAllPeers({ type: 'hostStateSnapshot', snapshot: this.hostAuthority.serialize() })
    }
  }

  protected sendGameStart(): void {
    this.broadcastToAllPeers({ type: 'gameStart' })
  }

  /** Transports call this for every message that arrives. On the host, `playerId` is the sender's id. */
  protected handlePeerMessage(playerId: string, record: WireRecord): void {
    const { hostAuthority: host } = this
    if (!host) this.#receiveFromHost(record)
    else if (record.type === 'join') this.#admit(playerId, host, record.gameKey === partsOf(this.#gameKey).player)
    else if (!this.#refused.has(playerId)) host.receive(playerId, record.type, record)
    // Without a place in the game, a player must not keep its connection: any number could gather.
    if (host && record.type === 'leave') this.disconnectPeer(playerId)
  }

  #receiveFromHost(record: WireRecord): void {
    const { type, gameKey } = record
    if (type === 'hostProof' && gameKey === partsOf(this.#gameKey).host) this.#isHostUnverified = false
    if (this.#isHostUnverified) this.#onWelcome?.('It is no host of this game.')
    else this.receive(type, record)
  }

  #admit(playerId: string, host: HostAuthority, isBack: boolean): void {
    const isFull = !host.players.has(playerId) && host.players.size >= MultiplayerConfig.MAX_PLAYERS
    if (isFull || (this._gameStarted && !isBack)) {
      this.#refused.add(playerId)
      this.sendToPeer(playerId, { type: 'joinRejected', reason: this._gameStarted ? 'game-in-progress' : 'lobby-full' })
      setTimeout(() => this.#refused.has(playerId) && this.disconnectPeer(playerId), REFUSAL_MS)
      return
    }
    if (isBack) this.sendToPeer(playerId, { type: 'hostProof', gameKey: partsOf(this.#gameKey).host })
    host.addPlayer(playerId)
    windSystem.enableRealtimeSync()
    this.sendToPeer(playerId, {
      type: 'hostSettings',
      city: host.city,
      gameMode: host.gameMode,
      hostPlayerId: this.playerId,
      gameKey: this.#gameKey,
      originalRoomId: this._originalRoomId,
      migrationCount: this._migrationCount,
      windSeed: windSystem.seedValue,
      windElapsed: windSystem.getElapsed(),
    })
  }

  /** Transports call this on the host when a player is gone. In a running game the player may come back. */
  protected peerGone(playerId: string): void {
    this.#refused.delete(playerId)
    if (this._gameStarted) this.hostAuthority?.prunePlayer(playerId)
    else this.hostAuthority?.removePlayer(playerId)
  }

  // Playing

  protected report<Type extends keyof ToHost>(type: Type, message: ToHost[Type]): void {
    if (this.hostAuthority) this.hostAuthority.receive(this.playerId ?? '', type, message)
    else this.sendToHost({ type, ...message })
  }

  protected override apply<Type extends keyof FromHost>(type: Type, message: FromHost[Type]): void {
    if (type === 'hostSettings') {
      const { hostPlayerId, gameKey, originalRoomId, migrationCount } = message as FromHost['hostSettings']
      this._hostPlayerId = hostPlayerId
      this.#gameKey = gameKey
      this._originalRoomId = originalRoomId
      this._migrationCount = migrationCount
      this.#onWelcome?.()
    } else if (type === 'hostStateSnapshot') {
      this._cachedHostSnapshot = (message as FromHost['hostStateSnapshot']).snapshot
    } else if (type === 'joinRejected') {
      const { reason } = message as FromHost['joinRejected']
      if (this.#isMigrating) this.#onWelcome?.(reason)
      else this.#end(reason as EndReason)
    }
    super.apply(type, message)
  }

  #end(reason: EndReason): void {
    this.isConnected = false
    this.onDisconnected?.(reason)
    void this.leaveLobby().catch(() => {})
  }

  // When the host has gone

  /** Snapshot of the game without the player `departedId`, if given. Null while the city is still unknown. */
  protected snapshotWithout(departedId: string | null): HostSnapshot | null {
    if (!this.city) return null
    const snapshot = mergeSnapshots(ownView(this, this.city), this._cachedHostSnapshot)
    return { ...snapshot, players: snapshot.players.filter(({ playerId }) => playerId !== departedId) }
  }

  /** Runs `move`, which finds a new host, while the game goes on. Does nothing if a change of host is under way. */
  protected async changeHost(move: () => Promise<void>): Promise<void> {
    if (this.#isMigrating || this.#isDisposed) return
    this.#isMigrating = true
    this.onHostMigrating?.()
    try {
      await move()
      if (this.#isDisposed) return
      this.onHostMigrated?.()
      this.flushPendingEvents()
    } catch (error) {
      if (this.#isDisposed) return
      console.warn('[P2P] Host migration failed:', error)
      this.#end('migration-failed')
    } finally {
      this.#isMigrating = false
    }
  }

  /**
   * Transports call this when the connection to the host is lost. The remaining player whose id comes first becomes the
   * new host and opens a room whose name all players can work out; the others join it. If that player is gone too, it
   * is the turn of the next one. `mayBeThere` says that the host may still be online: then players try to rejoin it
   * first.
   */
  protected async migrateHost({ mayBeThere = false } = {}): Promise<void> {
    const { _hostPlayerId: hostId, roomId } = this
    if (!hostId || !this._gameStarted) return this.#end('host-disconnected') // the game hasn't started
    await this.changeHost(async () => {
      const candidates = this.sortedPlayerIds().filter((playerId) => playerId !== hostId)
      const snapshot = this.snapshotWithout(mayBeThere ? null : hostId)
      if (!snapshot) throw new Error('Nobody has said yet what is played.')
      if (mayBeThere && roomId && (await this.#rejoin(roomId, RETURN_WAITS))) return
      this.apply('playerLeft', { playerId: hostId })
      for (const candidate of candidates) {
        const roomCode = this.#nextRoomCode()
        this._migrationCount++
        if (candidate === this.playerId) {
          await this.#takeOver(roomCode, snapshot)
          return this.hostAuthority?.prunePlayer(hostId) // the old host may come back as a player
        }
        if (await this.#rejoin(roomCode, REJOIN_WAITS)) return
        this.apply('playerLeft', { playerId: candidate })
        snapshot.players = snapshot.players.filter(({ playerId }) => playerId !== candidate)
      }
    })
  }

  #nextRoomCode(): string {
    return `${this._originalRoomId}-M${this._migrationCount + 1}`
  }

  /** Name of the room that this host's players open when they have lost it. */
  protected nextRoomName(): string {
    return this.#roomNameOf(this.#nextRoomCode())
  }

  /** Joins the new host that the players have chosen while this one was offline, or hosts again if there is none. */
  protected async followPlayers(): Promise<void> {
    const snapshot = this.hostAuthority?.serialize()
    const { roomId } = this
    if (!snapshot || !roomId) return
    await this.changeHost(async () => {
      if (!(await this.#rejoin(this.#nextRoomCode(), RETURN_WAITS))) await this.#takeOver(roomId, snapshot)
    })
  }

  async #takeOver(roomCode: string, restoreSnapshot: HostSnapshot): Promise<void> {
    const { city, gameMode } = restoreSnapshot
    await this.leaveLobby()
    try {
      await this.createLobby({ city, gameMode, roomCode, restoreSnapshot })
    } catch (error) {
      // Another player may have opened the same room first.
      const isTaken = /unavailable|taken/i.test(`${error} ${(error as Error).cause}`)
      if (!isTaken || !(await this.#rejoin(roomCode, RETURN_WAITS))) throw error
    }
  }

  async #rejoin(roomCode: string, waits: readonly number[]): Promise<boolean> {
    const others = [...this.remotePlayers.keys()]
    for (const wait of waits) {
      await new Promise((resolve) => setTimeout(resolve, wait))
      if (this.#isDisposed) return true
      try {
        await this.leaveLobby()
        await this.#joinAndWait(roomCode)
        for (const playerId of others) {
          if (!this.remotePlayers.has(playerId)) this.apply('playerLeft', { playerId })
        }
        return true
      } catch (error) {
        console.warn(`[P2P] No way into ${roomCode}:`, error)
      }
    }
    return false
  }

  /** Joins a room, and waits until its host has admitted this player. */
  #joinAndWait(roomCode: string): Promise<void> {
    return new Promise((resolve, reject) => {
      this.#onWelcome = (refusal) => (refusal ? reject(new Error(refusal)) : resolve())
      // On a slow line, connecting alone can take longer than the host may take to answer.
      this.joinLobby(roomCode).then(() => setTimeout(reject, WELCOME_MS, new Error('No answer.')), reject)
    })
  }
}
