import type { CityId } from '@/core/cities/types'
import { windSystem } from '@/core/wind'
import { HostAuthority, type HostVoice } from '../host/HostAuthority'
import { MultiplayerConfig } from '../MultiplayerConfig'
import type { FromHost, GameMode, HostSnapshot, ToHost, WireRecord } from '../messages'
import { NetworkManager } from '../NetworkManager'
import type { EndReason } from '../SessionState'
import { partsOf, randomGameKey } from './gameKey'
import { mergeSnapshots, ownView } from './migration'

const HOST_SNAPSHOT_INTERVAL = 10_000
/** So long a refused player may read why. */
const REFUSAL_MS = 500
/** A new host needs a moment: when the others look for its room, in milliseconds after one another. */
const REJOIN_WAITS = [1500, 2000, 2000, 2000]
/** The same for a room that is there already. */
const RETURN_WAITS = [0, 2000, 2000]
const WELCOME_MS = 5000

interface LobbyOptions {
  city: CityId
  gameMode: GameMode
  /** A game that goes on under a new host: players read this code. */
  roomCode?: string
  restoreSnapshot?: HostSnapshot
}

/**
 * A game that one of its players hosts: the authority runs there, and the others send it what they do. How the messages
 * travel is up to the transports, which extend this class.
 */
export abstract class P2PNetworkManager extends NetworkManager {
  /** While this player hosts. */
  hostAuthority: HostAuthority | null = null
  _hostPlayerId: string | null = null
  _originalRoomId: string | null = null
  _migrationCount = 0
  _cachedHostSnapshot: HostSnapshot | null = null
  #gameKey = randomGameKey()
  #isMigrating = false
  /** Whoever answers has still to show that it is a host of this game. Until then it isn't listened to. */
  #isStranger = false
  #isDisposed = false
  /** The new host lets this player in, or says why not. */
  #onWelcome: ((refusal?: string) => void) | null = null
  #snapshots: ReturnType<typeof setInterval> | undefined
  /** Nobody listens to them until they are gone. */
  readonly #refused = new Set<string>()

  /** How the others will know this player. */
  protected abstract generatePlayerId(): string | Promise<string>
  /** Resolves with the room's code, which is `name` if there is one. */
  protected abstract createTransportLobby(name?: string): Promise<string>
  /** Resolves with the room's code when the host can be talked to. */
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
    this.learnCity(city)
    this.introduce(this.playerId ?? (await this.generatePlayerId()))
    const roomId = await this.#enter(() => this.createTransportLobby(roomCode && this.#nameOf(roomCode)), roomCode)
    this.host(restoreSnapshot)
    return roomId
  }

  async joinLobby(code: string): Promise<void> {
    if (!this.playerId) windSystem.resetLocal()
    this.isHost = false
    this.introduce(this.playerId ?? (await this.generatePlayerId()))
    const isBack = this.#isMigrating
    this.#isStranger = isBack
    await this.#enter(() => this.joinTransportLobby(isBack ? this.#nameOf(code) : code), isBack ? code : undefined)
    this.sendToHost({ type: 'join', playerId: this.playerId, gameKey: partsOf(this.#gameKey).player })
  }

  /** Under which a room is found. The first has only its code; the names of later ones nobody but a player can tell. */
  #nameOf(roomCode: string): string {
    return roomCode === this._originalRoomId ? roomCode : `${roomCode}-${partsOf(this.#gameKey).room}`
  }

  /** `roomCode`: as players read it, if the transport knows the room under another name. */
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

  /** From here on this player's game decides for all. */
  protected host(snapshot?: HostSnapshot): void {
    const { city, gameMode, playerId } = this
    if (!city || !playerId) return
    this.#stopHosting()
    this.isHost = true
    this._hostPlayerId = playerId
    const voice: HostVoice = {
      onBroadcast: (type, message, except) => {
        this.broadcastToAllPeers({ type, ...message }, except)
        if (except !== playerId) this.take(type, message)
      },
      onSendTo: (to, type, message) => {
        if (to === playerId) this.take(type, message)
        else this.sendToPeer(to, { type, ...message })
      },
    }
    if (snapshot) this.hostAuthority = HostAuthority.fromSnapshot(snapshot, voice, playerId)
    else {
      this.hostAuthority = new HostAuthority({ ...voice, city, gameMode })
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

  broadcastGameStart(): void {
    if (!this.isHost) return
    this._gameStarted = true
    this.freezeDisplayNames()
    this.broadcastToAllPeers({ type: 'gameStart' })
  }

  /** The transport knows who has sent it. */
  protected handlePeerMessage(playerId: string, record: WireRecord): void {
    const { hostAuthority: host } = this
    if (!host) this.#hear(record)
    else if (record.type === 'join') this.#admit(playerId, host, record.gameKey === partsOf(this.#gameKey).player)
    else if (!this.#refused.has(playerId)) host.receive(playerId, record.type, record)
  }

  #hear(record: WireRecord): void {
    const { type, gameKey } = record
    if (type === 'hostProof' && gameKey === partsOf(this.#gameKey).host) this.#isStranger = false
    if (this.#isStranger) this.#onWelcome?.('It is no host of this game.')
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

  /** A transport has lost a player. Whoever was in a running game may come back to it. */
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

  protected override take<Type extends keyof FromHost>(type: Type, message: FromHost[Type]): void {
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
    super.take(type, message)
  }

  #end(reason: EndReason): void {
    this.isConnected = false
    this.onDisconnected?.(reason)
    void this.leaveLobby().catch(() => {})
  }

  // When the host has gone

  /** The game as it goes on without this player. Null before anybody has said what is played. */
  protected snapshotWithout(departedId: string | null): HostSnapshot | null {
    if (!this.city) return null
    const snapshot = mergeSnapshots(ownView(this, this.city), this._cachedHostSnapshot)
    return { ...snapshot, players: snapshot.players.filter(({ playerId }) => playerId !== departedId) }
  }

  /** Everybody flies on while `move` finds the game a host. One at a time. */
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
   * A transport has lost the host. All who are left choose the same new one without asking: the first by id. It opens the
   * room again under a name that everybody can tell, and the others follow. Has it gone as well, it is the next one's
   * turn. `mayBeThere`: nobody has said that the host left, so it is looked for first.
   */
  protected async migrateHost({ mayBeThere = false } = {}): Promise<void> {
    const { _hostPlayerId: hostId, roomId } = this
    if (!hostId || !this._gameStarted) return this.#end('host-disconnected') // nobody flies yet
    await this.changeHost(async () => {
      const candidates = this.sortedPlayerIds().filter((playerId) => playerId !== hostId)
      const snapshot = this.snapshotWithout(mayBeThere ? null : hostId)
      if (!snapshot) throw new Error('Nobody has said yet what is played.')
      if (mayBeThere && roomId && (await this.#follow(roomId, RETURN_WAITS))) return
      this.take('playerLeft', { playerId: hostId })
      for (const candidate of candidates) {
        const roomCode = this.#nextRoomCode()
        this._migrationCount++
        if (candidate === this.playerId) {
          await this.#takeOver(roomCode, snapshot)
          return this.hostAuthority?.prunePlayer(hostId) // it may come back
        }
        if (await this.#follow(roomCode, REJOIN_WAITS)) return
        this.take('playerLeft', { playerId: candidate })
        snapshot.players = snapshot.players.filter(({ playerId }) => playerId !== candidate)
      }
    })
  }

  #nextRoomCode(): string {
    return `${this._originalRoomId}-M${this._migrationCount + 1}`
  }

  /** Under which the players of this host meet when they have lost it. */
  protected nextRoomName(): string {
    return this.#nameOf(this.#nextRoomCode())
  }

  /** Nobody heard this host for a while, and its players have found another one: it goes on as one of them. */
  protected async followPlayers(): Promise<void> {
    const snapshot = this.hostAuthority?.serialize()
    const { roomId } = this
    if (!snapshot || !roomId) return
    await this.changeHost(async () => {
      if (!(await this.#follow(this.#nextRoomCode(), RETURN_WAITS))) await this.#takeOver(roomId, snapshot)
    })
  }

  async #takeOver(roomCode: string, restoreSnapshot: HostSnapshot): Promise<void> {
    const { city, gameMode } = restoreSnapshot
    await this.leaveLobby()
    try {
      await this.createLobby({ city, gameMode, roomCode, restoreSnapshot })
    } catch (error) {
      // Somebody else thought it was their turn, and was quicker.
      const isTaken = /unavailable|taken/i.test(`${error} ${(error as Error).cause}`)
      if (!isTaken || !(await this.#follow(roomCode, RETURN_WAITS))) throw error
    }
  }

  async #follow(roomCode: string, waits: readonly number[]): Promise<boolean> {
    const others = [...this.remotePlayers.keys()]
    for (const wait of waits) {
      await new Promise((resolve) => setTimeout(resolve, wait))
      if (this.#isDisposed) return true
      try {
        await this.leaveLobby()
        const welcome = this.#awaitWelcome()
        await this.joinLobby(roomCode)
        await welcome
        for (const playerId of others) {
          if (!this.remotePlayers.has(playerId)) this.take('playerLeft', { playerId })
        }
        return true
      } catch (error) {
        console.warn(`[P2P] No way into ${roomCode}:`, error)
      }
    }
    return false
  }

  #awaitWelcome(): Promise<void> {
    const welcome = new Promise<void>((resolve, reject) => {
      this.#onWelcome = (reason) => (reason ? reject(new Error(reason)) : resolve())
      setTimeout(reject, WELCOME_MS, new Error('No answer.'))
    })
    welcome.catch(() => {}) // joining may fail first
    return welcome
  }
}
