import type { Client, Room } from 'colyseus.js'
import type { CityId } from '@/core/cities/types'
import { windSystem } from '@/core/wind'
import { type GameMode, readGame, type ToHost } from '../messages'
import { NetworkManager } from '../NetworkManager'
import { refusalText } from '../refusal'

/**
 * Pauses in milliseconds before each attempt to reconnect. Together they last about as long as the server keeps the
 * seat.
 */
const RECONNECT_WAITS = [500, 2000, 5000, 5000, 5000]
/** Pauses before the game has started. They last for minutes, since players leave the app to send friends the code. */
const WAITING_RECONNECT_WAITS = [...RECONNECT_WAITS, ...Array<number>(56).fill(5000)]
/** Error code of the server for a room that no longer exists. */
const ROOM_GONE = 4212
/**
 * How often the server gets an empty request. Its answers show that the connection works, which browsers don't report.
 */
const PING_MS = 1500
/** Time without messages after which the connection counts as lost. */
const TIMEOUT_MS = 5000
/** Close codes for a connection that the server or the player ended on purpose. */
const EXPECTED_CLOSES = [1000, 4000]
/** Close code of a server that shuts down with all its rooms. */
const SERVER_SHUTDOWN = 4201
const ABNORMAL_CLOSE = 1006

interface RoomState {
  city: string
  gameMode: string
  players: Map<string, { x: number; y: number; z: number; seq: number; score: number }>
  soulmate?: Record<'x' | 'y' | 'z' | 'velocityX' | 'velocityZ' | 'seq', number> & { found: boolean }
}
type FlightRoom = Room<RoomState>

/** Sends a player's message as JSON, the only format that the server accepts. */
export function sendToRoom(room: Room, type: string, message: object): void {
  room.sendBytes(type, new TextEncoder().encode(JSON.stringify(message)))
}

/** A game in a room of the server: for phones, which can't host one. It ends when its creator leaves. */
export class RoomServerNetworkManager extends NetworkManager {
  #client: Client | null = null
  #room: FlightRoom | null = null
  #isLeaving = false
  #lastHeard = 0
  #pings: ReturnType<typeof setInterval> | undefined

  constructor(readonly serverUrl: string) {
    super()
  }

  async createLobby(options: { city: CityId; gameMode: GameMode }): Promise<string> {
    const room = await this.#enter((client) => client.create('game', options))
    this.isHost = true
    return room.roomId
  }

  async joinLobby(code: string): Promise<void> {
    await this.#enter((client) => client.joinById(code))
  }

  async #enter(open: (client: Client) => Promise<FlightRoom>): Promise<FlightRoom> {
    windSystem.resetLocal()
    const { Client } = await import('colyseus.js')
    this.#client = new Client(this.serverUrl)
    const room = await open(this.#client).catch((error) => {
      throw new Error(refusalText(error, 'multiplayer.failedJoin'))
    })
    if (this.#isLeaving) {
      void room.leave()
      throw new Error('The player has left.')
    }
    this.setPlayerId(room.sessionId)
    this.roomId = room.roomId
    this.#listen(room)
    return room
  }

  #listen(room: FlightRoom): void {
    this.#room = room
    this.isConnected = true
    const noteActivity = () => {
      this.#lastHeard = performance.now()
    }
    noteActivity()
    room.onStateChange((state) => {
      noteActivity()
      this.#applyState(state)
    })
    room.onMessage('*', (type, message) => {
      noteActivity()
      if (type === 'hostDisconnected') this.#end('host-disconnected')
      else if (type === 'windSync') windSystem.syncToSession(message.seed, message.elapsed)
      else this.receive(String(type), message)
    })
    room.onError((code, message) => this.onError?.(new Error(`${code}: ${message}`)))
    room.onLeave((code) => void this.#handleClose(room, code))
    this.#pings = setInterval(() => {
      if (performance.now() - this.#lastHeard < TIMEOUT_MS) return this.report('recentHitsRequest', { gridKeys: [] })
      void this.#handleClose(room, ABNORMAL_CLOSE)
      void room.leave(false) // while this connection lives on, the server accepts no new one from this player
    }, PING_MS)
  }

  /** Applies the room's state. Players who aren't in it have left, perhaps while this player was disconnected. */
  #applyState({ city, gameMode, players, soulmate }: RoomState): void {
    const game = !this.city && readGame({ city, gameMode })
    if (game) {
      this.gameMode = game.gameMode
      this.setCity(game.city)
    }
    for (const playerId of this.remotePlayers.keys()) {
      if (!players.has(playerId)) this.receive('playerLeft', { playerId })
    }
    for (const [playerId, player] of players) this.#applyPlayer(playerId, player)
    const known = this.soulmate
    if (!soulmate?.seq || (known && known.seq === soulmate.seq && known.found === soulmate.found)) return
    const { x, y, z, velocityX, velocityZ } = soulmate
    this.receive('soulmateUpdate', { ...soulmate, position: { x, y, z }, velocity: { x: velocityX, z: velocityZ } })
  }

  #applyPlayer(playerId: string, player: { x: number; y: number; z: number; seq: number; score: number }): void {
    const { x, y, z, seq, score } = player
    if (playerId !== this.playerId) {
      if (!this.remotePlayers.has(playerId)) this.receive('playerJoined', { playerId, position: { x, y, z } })
      if (seq > (this.remotePlayers.get(playerId)?.seq ?? 0)) {
        this.receive('playerMoved', { ...player, playerId })
      }
    }
    if (score !== (this.scores.get(playerId) ?? 0)) this.receive('scoreUpdate', { playerId, score })
  }

  async #handleClose(room: FlightRoom, code: number): Promise<void> {
    if (this.#room !== room) return
    this.#clearRoom()
    if (this.#isLeaving) return
    if (EXPECTED_CLOSES.includes(code)) return this.onDisconnected?.('normal')
    if (code === SERVER_SHUTDOWN) return this.onDisconnected?.('error')
    this.onHostMigrating?.()
    const isBack = await this.#reconnect(room.reconnectionToken)
    if (this.#isLeaving) return
    this.onHostMigrated?.()
    if (isBack) this.flushPendingEvents()
    else this.onDisconnected?.('error')
  }

  async #reconnect(token: string): Promise<boolean> {
    for (const wait of this._gameStarted ? RECONNECT_WAITS : WAITING_RECONNECT_WAITS) {
      await new Promise((resolve) => setTimeout(resolve, wait))
      if (this.#isLeaving || !this.#client) return false
      try {
        this.#listen(await this.#client.reconnect<RoomState>(token))
        if (this.isHost && this._gameStarted) this.sendGameStart() // the message may have been lost with the connection
        return true
      } catch (error) {
        console.warn('[rooms] Reconnect attempt failed:', error)
        if ((error as { code?: number }).code === ROOM_GONE) return false
      }
    }
    return false
  }

  #clearRoom(): void {
    clearInterval(this.#pings)
    this.isConnected = false
    this.#room = null
  }

  #end(reason: 'host-disconnected'): void {
    const room = this.#room
    this.#clearRoom()
    this.onDisconnected?.(reason)
    void room?.leave().catch(() => {})
  }

  protected sendGameStart(): void {
    this.#send('gameStart', {})
  }

  protected report<Type extends keyof ToHost>(type: Type, message: ToHost[Type]): void {
    this.#send(type, message)
  }

  #send(type: string, message: object): void {
    if (this.#room?.connection.isOpen) sendToRoom(this.#room, type, message)
  }

  override dispose(): void {
    this.#isLeaving = true
    const room = this.#room
    this.#clearRoom()
    super.dispose()
    void room?.leave().catch(() => {})
  }
}
