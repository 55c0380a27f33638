import { type Client, type ClientPrivate, matchMaker, Protocol, Room, ServerError } from '@colyseus/core'
import { WindSystem } from '@/core/wind'
import { HostAuthority, type HostVoice } from '@/net/host/HostAuthority'
import { MultiplayerConfig } from '@/net/MultiplayerConfig'
import { type FromHost, readGame } from '@/net/messages'
import { randomRoomCode, SERVER_CODE_LENGTH } from '@/net/roomCodes'
import { FlightState, PlayerState, SoulmateState } from './FlightState'

/** Whose line was cut may come back so long. */
const RECONNECTION_SECONDS = 20
/** The same before the game begins: players of phones leave it to send their friends the code. */
const WAITING_RECONNECTION_SECONDS = 300
/** Of one process: `npm run bench -- server` says what it can carry. */
const MAX_ROOMS = 600

/**
 * A game of devices that can't host one. The rules are those of every host. It ends when its creator leaves. Seats have no
 * end: who is one too many gets in to be told, and who asks for a seat without coming takes nobody's.
 */
export class FlightRoom extends Room<FlightState> {
  override patchRate = MultiplayerConfig.POSITION_SYNC_INTERVAL
  override state = new FlightState()
  #authority: HostAuthority | null = null
  readonly #wind = new WindSystem()
  #creatorId: string | null = null
  #hasStarted = false
  /** Players whose line was cut. */
  readonly #absent = new Set<ReturnType<FlightRoom['allowReconnection']>>()

  override async onCreate(options: unknown): Promise<void> {
    const game = readGame(options)
    if (!game) throw new ServerError(400, 'There is no such game.')
    if (matchMaker.stats.local.roomCount > MAX_ROOMS) throw new ServerError(503, 'server-full')
    do this.roomId = randomRoomCode(SERVER_CODE_LENGTH)
    while (await matchMaker.driver.has(this.roomId))
    this.state.city = game.city
    this.state.gameMode = game.gameMode
    this.#wind.enableRealtimeSync()
    this.#authority = new HostAuthority({ ...game, ...this.#voice })
    this.onMessage('*', (client, type, message) => {
      if (type === 'gameStart') this.#start(client)
      else this.#authority?.receive(client.sessionId, String(type), message)
    })
  }

  override onJoin(client: Client): void {
    if (!this.#authority) return
    if (this.#hasStarted) throw new ServerError(409, 'game-in-progress')
    if (this.#authority.players.size >= MultiplayerConfig.MAX_PLAYERS) throw new ServerError(409, 'lobby-full')
    this.#creatorId ??= client.sessionId
    const { x, y, z } = this.#authority.addPlayer(client.sessionId)
    this.state.players.set(client.sessionId, new PlayerState().assign({ x, y, z }))
    client.send('windSync', { seed: this.#wind.seedValue, elapsed: this.#wind.getElapsed() })
  }

  override async onLeave(client: Client, isWanted: boolean): Promise<void> {
    const { sessionId } = client
    if (!this.#authority?.players.has(sessionId)) return // was never let in
    const isBack = !isWanted && (await this.#awaitReturn(client))
    if (isBack) return void this.#authority.addPlayer(sessionId) // and hears what has happened meanwhile
    this.#authority.removePlayer(sessionId)
    if (sessionId !== this.#creatorId) return
    this.broadcast('hostDisconnected')
    void this.disconnect() // it waits for this very method
  }

  /** Everybody is sent home: a wish of the players' own would look different. */
  override onBeforeShutdown(): void {
    void this.disconnect(Protocol.WS_SERVER_DISCONNECT)
    this.reservedSeats = {} // the server would wait for those who have asked for one
    this.resetAutoDisposeTimeout(0)
  }

  override onDispose(): void {
    this.#authority?.dispose()
  }

  async #awaitReturn(client: Client): Promise<boolean> {
    const seconds = this.#hasStarted ? RECONNECTION_SECONDS : WAITING_RECONNECTION_SECONDS
    const absence = this.allowReconnection(client, seconds)
    this.#absent.add(absence)
    try {
      const returned = await absence
      if (this.#hasStarted) returned.send('gameStart', {}) // it may not have heard of it
      return true
    } catch {
      return false
    } finally {
      this.#absent.delete(absence)
    }
  }

  #start(client: Client): void {
    if (client.sessionId !== this.#creatorId || this.#hasStarted) return
    this.#hasStarted = true
    for (const absence of this.#absent) {
      this.clock.setTimeout(() => absence.reject(new Error('The game has begun.')), RECONNECTION_SECONDS * 1000)
    }
    this.broadcast('gameStart', {}, { except: client })
  }

  /** What changes all the time goes into the state, which is sent once a tick. The rest is said as it is. */
  readonly #voice: HostVoice = {
    onBroadcast: (type, message, except) => {
      const { players } = this.state
      if (type === 'playerMoved') {
        const { playerId, ...pose } = message as FromHost['playerMoved']
        players.get(playerId)?.assign(pose)
      } else if (type === 'soulmateUpdate') {
        const { position, velocity, ...rest } = message as FromHost['soulmateUpdate']
        this.state.soulmate ??= new SoulmateState()
        this.state.soulmate.assign({ ...rest, ...position, velocityX: velocity.x, velocityZ: velocity.z })
      } else if (type === 'scoreUpdate') {
        const { playerId, score } = message as FromHost['scoreUpdate']
        players.get(playerId)?.assign({ score })
      } else if (type === 'playerLeft') players.delete((message as FromHost['playerLeft']).playerId)
      else if (type !== 'playerJoined') {
        this.broadcast(type, message, { except: this.clients.find(({ sessionId }) => sessionId === except) })
      }
    },
    onSendTo: (playerId, type, message) => {
      if (type === 'playerJoined' || type === 'scoreUpdate') return // the state has them
      this.clients.find(({ sessionId }) => sessionId === playerId)?.send(type, message)
    },
  }

  /** Bytes that are no message would end the whole server. */
  override _onMessage(client: Client & ClientPrivate, buffer: Buffer): void {
    try {
      super._onMessage(client, buffer)
    } catch {
      client.leave(Protocol.WS_CLOSE_WITH_ERROR)
    }
  }

  /** And so would errors, without this method. */
  override onUncaughtException(error: Error, method: string): void {
    if (!(error.cause instanceof ServerError)) console.warn(`[room] ${method}:`, error.message)
  }
}
