import type { Client, Room } from 'colyseus.js'
import type { CityId } from '@/core/cities/types'
import { windSystem } from '@/core/wind'
import { type GameMode, readGame, type ToHost } from '../messages'
import { NetworkManager } from '../NetworkManager'
import { refusalText } from '../refusal'

/** After a cut the line is tried again, so many milliseconds after the last try: as long as the server keeps the seat. */
const RECONNECT_WAITS = [500, 2000, 5000, 5000, 5000]
/** The same for a game that hasn't begun: its player may be sending the code to friends. */
const WAITING_RECONNECT_WAITS = [...RECONNECT_WAITS, ...Array<number>(56).fill(5000)]
/** What the server answers when there is no such room any more. */
const ROOM_GONE = 4212
/** A browser never says that a line is dead, so the server is asked for nothing now and then: it answers. */
const QUESTION_MS = 1500
const LONGEST_SILENCE_MS = 5000
/** The server, or the player, wanted it. */
const WANTED_CLOSES = [1000, 4000]
/** The server itself ends, and all its rooms with it. */
const SERVER_CLOSES = 4201
const CUT = 1006

interface RoomState {
  city: string
  gameMode: string
  players: Map<string, { x: number; y: number; z: number; seq: number; score: number }>
  soulmate?: Record<'x' | 'y' | 'z' | 'velocityX' | 'velocityZ' | 'seq', number> & { found: boolean }
}
type FlightRoom = Room<RoomState>

/** A game in a room of the server: for phones, which can't host one. It ends when its creator leaves. */
export class RoomServerNetworkManager extends NetworkManager {
  #client: Client | null = null
  #room: FlightRoom | null = null
  #isLeaving = false
  #lastHeard = 0
  #questions: ReturnType<typeof setInterval> | undefined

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
    this.introduce(room.sessionId)
    this.roomId = room.roomId
    this.#listen(room)
    return room
  }

  #listen(room: FlightRoom): void {
    this.#room = room
    this.isConnected = true
    const hear = () => {
      this.#lastHeard = performance.now()
    }
    hear()
    room.onStateChange((state) => {
      hear()
      this.#follow(state)
    })
    room.onMessage('*', (type, message) => {
      hear()
      if (type === 'hostDisconnected') this.#end('host-disconnected')
      else if (type === 'windSync') windSystem.syncToSession(message.seed, message.elapsed)
      else this.receive(String(type), message)
    })
    room.onError((code, message) => this.onError?.(new Error(`${code}: ${message}`)))
    room.onLeave((code) => void this.#lose(room, code))
    this.#questions = setInterval(() => {
      if (performance.now() - this.#lastHeard > LONGEST_SILENCE_MS) void this.#lose(room, CUT)
      else this.report('recentHitsRequest', { gridKeys: [] })
    }, QUESTION_MS)
  }

  /** The state is all that is true: who is not in it has left, even while the line was cut. */
  #follow({ city, gameMode, players, soulmate }: RoomState): void {
    const game = !this.city && readGame({ city, gameMode })
    if (game) {
      this.gameMode = game.gameMode
      this.learnCity(game.city)
    }
    for (const playerId of this.remotePlayers.keys()) {
      if (!players.has(playerId)) this.receive('playerLeft', { playerId })
    }
    for (const [playerId, player] of players) this.#followPlayer(playerId, player)
    const known = this.soulmate
    if (!soulmate?.seq || (known && known.seq === soulmate.seq && known.found === soulmate.found)) return
    const { x, y, z, velocityX, velocityZ } = soulmate
    this.receive('soulmateUpdate', { ...soulmate, position: { x, y, z }, velocity: { x: velocityX, z: velocityZ } })
  }

  #followPlayer(playerId: string, player: { x: number; y: number; z: number; seq: number; score: number }): void {
    const { x, y, z, seq, score } = player
    if (playerId !== this.playerId) {
      if (!this.remotePlayers.has(playerId)) this.receive('playerJoined', { playerId, position: { x, y, z } })
      if (seq > (this.remotePlayers.get(playerId)?.seq ?? 0)) {
        this.receive('playerMoved', { ...player, playerId })
      }
    }
    if (score !== (this.scores.get(playerId) ?? 0)) this.receive('scoreUpdate', { playerId, score })
  }

  async #lose(room: FlightRoom, code: number): Promise<void> {
    if (this.#room !== room) return
    this.#forgetRoom()
    if (this.#isLeaving) return
    if (WANTED_CLOSES.includes(code)) return this.onDisconnected?.('normal')
    if (code === SERVER_CLOSES) return this.onDisconnected?.('error')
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
        if (this.isHost && this._gameStarted) this.#tellStart() // it may have been said into a dead line
        return true
      } catch (error) {
        console.warn('[rooms] Reconnect attempt failed:', error)
        if ((error as { code?: number }).code === ROOM_GONE) return false
      }
    }
    return false
  }

  #forgetRoom(): void {
    clearInterval(this.#questions)
    this.isConnected = false
    this.#room = null
  }

  #end(reason: 'host-disconnected'): void {
    const room = this.#room
    this.#forgetRoom()
    this.onDisconnected?.(reason)
    void room?.leave().catch(() => {})
  }

  broadcastGameStart(): void {
    if (!this.isHost) return
    this._gameStarted = true
    this.freezeDisplayNames()
    this.#tellStart()
  }

  #tellStart(): void {
    if (this.#room?.connection.isOpen) this.#room.send('gameStart', {})
  }

  protected report<Type extends keyof ToHost>(type: Type, message: ToHost[Type]): void {
    if (this.#room?.connection.isOpen) this.#room.send(type, message)
  }

  override dispose(): void {
    this.#isLeaving = true
    const room = this.#room
    this.#forgetRoom()
    super.dispose()
    void room?.leave().catch(() => {})
  }
}
