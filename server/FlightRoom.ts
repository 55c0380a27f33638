import { type Client, type ClientPrivate, matchMaker, Protocol, Room, ServerError } from '@colyseus/core'
import * as v from 'valibot'
import type { WebSocket } from 'ws'
import { WindSystem } from '@/core/wind'
import { HostAuthority, type HostOutput } from '@/net/host/HostAuthority'
import { MultiplayerConfig } from '@/net/MultiplayerConfig'
import { type FromHost, readGame } from '@/net/messages'
import { randomRoomCode, SERVER_CODE_LENGTH } from '@/net/roomCodes'
import { FlightState, PlayerState, SoulmateState } from './FlightState'
import { cutOff, MAX_UNREAD } from './limitMessages'

/** How long the seat of a disconnected player is kept. */
const RECONNECTION_SECONDS = 20
/** How long a seat is kept before the game starts: players leave the app to send their friends the code. */
const WAITING_RECONNECTION_SECONDS = 300
/** Rooms in one process. `npm run bench -- server` measures how many it can carry. */
const MAX_ROOMS = 600
/** What the length of a type is added to in a message. */
const SHORT_TEXT = 0xa0

const json = v.pipe(v.string(), v.parseJson())

const socketOf = (client: Client) => client.ref as unknown as WebSocket

/**
 * Whether the server reads a player's bytes. The only single ones are those for joining and leaving. Messages have one
 * for their kind, one for the length of their type, the type and JSON. The library's own format isn't accepted: a short
 * message in it can claim to contain lists for which the memory doesn't suffice.
 */
function isReadable(bytes: Buffer): boolean {
  const [kind, length] = bytes
  if (bytes.length === 1) return kind === Protocol.JOIN_ROOM || kind === Protocol.LEAVE_ROOM
  return kind === Protocol.ROOM_DATA_BYTES && /^\w{1,31}$/.test(bytes.toString('latin1', 2, 2 + length - SHORT_TEXT))
}

/**
 * A game on the server, for devices that can't host one. It follows the rules of `HostAuthority`, and ends when its
 * creator leaves. Any number of seats can be reserved, so that unused reservations can't keep players out. `onJoin`
 * refuses those for whom there is no room.
 */
export class FlightRoom extends Room<FlightState> {
  override patchRate = MultiplayerConfig.POSITION_SYNC_INTERVAL
  override state = new FlightState()
  #authority: HostAuthority | null = null
  readonly #wind = new WindSystem()
  #creatorId: string | null = null
  #hasStarted = false
  /** Disconnected players whose seats are kept. */
  readonly #reconnections = new Set<ReturnType<FlightRoom['allowReconnection']>>()

  override async onCreate(options: unknown): Promise<void> {
    const game = readGame(options)
    if (!game) throw new ServerError(400, 'There is no such game.')
    if (matchMaker.stats.local.roomCount > MAX_ROOMS) throw new ServerError(503, 'server-full')
    do this.roomId = randomRoomCode(SERVER_CODE_LENGTH)
    while (await matchMaker.driver.has(this.roomId))
    this.state.city = game.city
    this.state.gameMode = game.gameMode
    this.#wind.enableRealtimeSync()
    this.#authority = new HostAuthority({ ...game, ...this.#output })
    this.onMessage('*', (client, type, bytes) => {
      const { success, output } = v.safeParse(json, String(bytes))
      if (!success) cutOff(socketOf(client))
      else if (type === 'gameStart') this.#start(client)
      else this.#authority?.receive(client.sessionId, String(type), output)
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
    if (!this.#authority?.players.has(sessionId)) return // the player was refused
    const isBack = !isWanted && (await this.#awaitReturn(client))
    if (isBack) return void this.#authority.addPlayer(sessionId) // sends the player what has happened meanwhile
    this.#authority.removePlayer(sessionId)
    if (sessionId !== this.#creatorId) return
    this.broadcast('hostDisconnected')
    void this.disconnect() // not awaited: it waits for this method
  }

  /** Disconnects all players when the server shuts down. The close code tells them that they didn't leave themselves. */
  override onBeforeShutdown(): void {
    void this.disconnect(Protocol.WS_SERVER_DISCONNECT)
    this.reservedSeats = {} // the server would wait for players with a reserved seat
    this.resetAutoDisposeTimeout(0)
  }

  override onDispose(): void {
    this.#authority?.dispose()
  }

  async #awaitReturn(client: Client): Promise<boolean> {
    const seconds = this.#hasStarted ? RECONNECTION_SECONDS : WAITING_RECONNECTION_SECONDS
    const reconnection = this.allowReconnection(client, seconds)
    this.#reconnections.add(reconnection)
    try {
      const returned = await reconnection
      if (this.#hasStarted) returned.send('gameStart', {}) // the player may have missed the start
      return true
    } catch {
      return false
    } finally {
      this.#reconnections.delete(reconnection)
    }
  }

  #start(client: Client): void {
    if (client.sessionId !== this.#creatorId || this.#hasStarted) return
    this.#hasStarted = true
    for (const reconnection of this.#reconnections) {
      this.clock.setTimeout(() => reconnection.reject(new Error('The game has begun.')), RECONNECTION_SECONDS * 1000)
    }
    this.broadcast('gameStart', {}, { except: client })
  }

  /**
   * Sends the authority's messages. What changes all the time, such as positions, goes into the room's state, whose
   * changes are sent once per tick.
   */
  readonly #output: HostOutput = {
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
      if (type === 'playerJoined' || type === 'scoreUpdate') return // the room's state already has them
      this.clients.find(({ sessionId }) => sessionId === playerId)?.send(type, message)
    },
  }

  /**
   * Cuts off clients that don't confirm that they have joined. Until then the library keeps all messages for them in
   * the server's memory.
   */
  override onBeforePatch(): void {
    for (const client of this.clients as Iterable<Client & ClientPrivate>) {
      const waiting = client._enqueuedMessages?.reduce((sum, { length }) => sum + length, 0) ?? 0
      if (waiting > MAX_UNREAD) cutOff(socketOf(client))
    }
  }

  /**
   * Cuts off a client that sends unreadable bytes, or messages before it has confirmed that it has joined. Otherwise
   * they could crash the whole server, or fill its memory with answers and its disk with errors.
   */
  override _onMessage(client: Client & ClientPrivate, bytes: Buffer): void {
    if (isReadable(bytes) && (bytes.length === 1 || !client._enqueuedMessages)) super._onMessage(client, bytes)
    else cutOff(socketOf(client))
  }

  /** Logs errors of this room's methods, which would otherwise crash the whole server. */
  override onUncaughtException(error: Error, method: string): void {
    if (!(error.cause instanceof ServerError)) console.warn(`[room] ${method}:`, error.message)
  }
}
