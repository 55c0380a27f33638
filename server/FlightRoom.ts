import { type Client, type ClientPrivate, ErrorCode, matchMaker, Protocol, Room, ServerError } from '@colyseus/core'
import { WebSocketClient } from '@colyseus/ws-transport'
import * as v from 'valibot'
import { WebSocket } from 'ws'
import type { SectionHitRecord } from '@/core/GridCoverage'
import { WindSystem } from '@/core/wind'
import { HostAuthority, type HostOutput } from '@/net/host/HostAuthority'
import { MultiplayerConfig } from '@/net/MultiplayerConfig'
import type { FromHost, HostSnapshot } from '@/net/messages'
import { randomRoomCode, SERVER_CODE_LENGTH } from '@/net/roomCodes'
import type { AddressLimits } from './AddressLimits'
import { FlightState, PlayerState, SoulmateState } from './FlightState'
import { json } from './formats'
import { cutOff, guard, MAX_UNREAD } from './guard'
import { logError } from './logError'
import type { TimeShare } from './TimeShare'

/** How long the seat of a disconnected player is kept. */
const RECONNECTION_SECONDS = 20
/** How long a seat is kept before the game starts: players leave the app to send their friends the code. */
const WAITING_RECONNECTION_SECONDS = 300
/** Rooms in one process. `npm run bench -- server` measures how many it can carry. */
const MAX_ROOMS = 600
/** Seconds without a sign of life after which a player counts as disconnected, and can come back to its seat. */
const PATIENCE = 9
/** Sections in one message. Phones on slow lines give up when no whole message arrives for five seconds. */
const SECTIONS_AT_ONCE = 500
/** What the length of a type is added to in a message. */
const SHORT_TEXT = 0xa0

const socketOf = (client: Client) => client.ref as unknown as WebSocket

/**
 * Sends copies of states. The library writes each state of a room over the last one, which may still wait for a slow line:
 * players there would read a mixture, and lose sight of each other for good.
 */
class RoomClient extends WebSocketClient {
  override raw(...[data, ...rest]: Parameters<WebSocketClient['raw']>): void {
    super.raw(data[0] === Protocol.ROOM_DATA ? data : Buffer.from(data), ...rest)
  }
}

export interface RoomOptions extends Pick<HostSnapshot, 'city' | 'gameMode'> {
  /** Address of the player who opens the room, as `limits` counts it. */
  address: string | null
  limits: AddressLimits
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
  #uncount = () => {}
  /** Disconnected players whose seats are kept. */
  readonly #reconnections = new Set<ReturnType<FlightRoom['allowReconnection']>>()

  override async onCreate({ address, limits, ...game }: RoomOptions): Promise<void> {
    const uncount = matchMaker.stats.local.roomCount > MAX_ROOMS ? null : await limits.countRoom(address)
    if (!uncount) {
      this.resetAutoDisposeTimeout(0) // otherwise the refused room would run for some seconds
      throw new ServerError(503, 'server-full')
    }
    this.#uncount = uncount
    do this.roomId = randomRoomCode(SERVER_CODE_LENGTH)
    while (await matchMaker.driver.has(this.roomId))
    this.state.city = game.city
    this.state.gameMode = game.gameMode
    this.#wind.enableRealtimeSync()
    this.#authority = new HostAuthority({ ...game, ...this.#output })
  }

  /** Whether a player may enter with a seat. */
  override hasReservedSeat(sessionId: string, reconnectionToken: string): boolean {
    return Object.hasOwn(this.reservedSeats, sessionId) && super.hasReservedSeat(sessionId, reconnectionToken)
  }

  /** Lets the player in who has the seat `sessionId`. */
  async enter(socket: WebSocket, sessionId: string, share: TimeShare): Promise<void> {
    guard(socket, PATIENCE, share)
    const client = new RoomClient(sessionId, socket)
    try {
      await this._onJoin(client, { headers: {}, ip: '' })
    } catch (error) {
      const { code = ErrorCode.APPLICATION_ERROR, message } = error as ServerError
      if (!(error instanceof ServerError) && socket.readyState === WebSocket.OPEN) logError(error)
      client.error(code, message, () => socket.close(Protocol.WS_CLOSE_WITH_ERROR))
    }
  }

  override onJoin(client: Client): void {
    if (!this.#authority) return
    if (this.#creatorId && !this.#authority.players.has(this.#creatorId)) throw new ServerError(404, 'Room not found')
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
    this.#end()
  }

  /** The library would count all reserved seats for each new one, and a player can reserve thousands. */
  override hasReachedMaxClients(): boolean {
    return false
  }

  /** Disconnects all players when the server shuts down. The close code tells them that they didn't leave themselves. */
  override onBeforeShutdown(): void {
    this.#end(Protocol.WS_SERVER_DISCONNECT)
  }

  /**
   * Disconnects all players and forgets the reserved seats. The library would wait for them, and count all of them each
   * time one expires, which can stop the server for minutes.
   */
  #end(closeCode?: number): void {
    void this.disconnect(closeCode) // not awaited: it waits for `onLeave`
    this.reservedSeats = {}
    this.resetAutoDisposeTimeout(0)
  }

  override onDispose(): void {
    this.#authority?.dispose()
    this.#uncount()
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
    onSendHits: (playerId, sections) => {
      const client = this.clients.find(({ sessionId }) => sessionId === playerId)
      if (client) this.#sendHits(client, sections.entries())
    },
  }

  /**
   * Sends a player the hits of the game piece by piece, each when the last one has arrived. There may be 57,000 sections:
   * all of them at once would stop the server for a moment, and other messages for many seconds on a slow line.
   */
  #sendHits(client: Client, sections: MapIterator<[string, SectionHitRecord]>): void {
    const socket = socketOf(client)
    socket.ping()
    socket.once('pong', () => {
      const piece: [string, SectionHitRecord][] = []
      for (const section of sections) if (piece.push(section) === SECTIONS_AT_ONCE) break
      if (piece.length === 0) return
      client.send('gridHitDataSync', { data: Object.fromEntries(piece) })
      this.#sendHits(client, sections)
    })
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
   * Reads what a player sends: one byte for joining or leaving, or a message, which has one byte for its kind, one for
   * the length of its type, the type and JSON. The library only learns who has joined or left. A client is cut off when
   * it sends anything else, or messages before it has confirmed that it has joined.
   */
  override _onMessage(client: Client & ClientPrivate, bytes: Buffer): void {
    const [kind, length] = bytes
    const hasJoined = !client._enqueuedMessages
    const isStep = bytes.length === 1 && kind === (hasJoined ? Protocol.LEAVE_ROOM : Protocol.JOIN_ROOM)
    const start = 2 + length - SHORT_TEXT
    const type = bytes.toString('latin1', 2, start)
    const { success, output } = v.safeParse(json, bytes.toString('utf8', start))
    if (isStep) super._onMessage(client, Buffer.of(kind))
    else if (kind !== Protocol.ROOM_DATA_BYTES || !hasJoined || !success) cutOff(socketOf(client))
    else if (type === 'gameStart') this.#start(client)
    // Ignores types that only newer apps know, and `leave`, after which a player would stay connected without a place.
    else if (type !== 'leave') this.#authority?.receive(client.sessionId, type, output)
  }
}
