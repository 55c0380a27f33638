import { createServer, type IncomingMessage } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Duplex } from 'node:stream'
import { matchMaker, Server, type Transport } from '@colyseus/core'
import { RedisDriver } from '@colyseus/redis-driver'
import { RedisPresence } from '@colyseus/redis-presence'
import * as v from 'valibot'
import { type WebSocket, WebSocketServer } from 'ws'
import { AddressLimits } from './AddressLimits'
import { answer } from './answer'
import { FlightRoom, type RoomOptions } from './FlightRoom'
import { word } from './formats'
import { logError } from './logError'
import { Signalling } from './signalling'
import type { TimeShare } from './TimeShare'

// Strangers can send anything. So this server reads all requests and messages itself, and the library that runs the
// rooms gets only what has been checked.

export interface ServerOptions {
  /** Port to listen at. 0 takes any free one. */
  port: number
  /** Address of the Redis through which several processes share their rooms. */
  redisUrl?: string
  /** "host:port" at which players reach this process. They need it to join the rooms that run here. */
  publicAddress?: string
  /** How many reverse proxies stand before this server and pass on the client's address. */
  proxies?: number
}

/** Longest message in bytes. The longest that players send are offers to connect, which have some 1000. */
const LONGEST_MESSAGE = 8192
const REDIS_WAIT_MS = 5000
/** How long a client may take to send a request, in milliseconds. Unfinished ones occupy 25 kB each. */
const REQUEST_MS = 20_000
/** How long the server is busy with opening and closing a socket, in milliseconds. */
const SOCKET_MS = 1

/** Returns how a player enters the room in which it has a seat, or null if it has none. */
function findSeat(path: string, query: URLSearchParams, share: TimeShare) {
  const [, code = ''] = /\/([A-Z\d]+)$/.exec(path) ?? []
  const sessionId = query.get('sessionId') ?? ''
  const room = matchMaker.getLocalRoomById(code) as FlightRoom | undefined
  return room?.hasReservedSeat(sessionId, query.get('reconnectionToken') ?? '')
    ? (socket: WebSocket) => room.enter(socket, sessionId, share)
    : null
}

/**
 * Starts the server. One port serves the rooms, the signalling for browsers (`/peer`) and a status report (`/health`).
 * A proxy may put all of them under a path of its own.
 */
export async function serve({ port, redisUrl, publicAddress, proxies = 0 }: ServerOptions) {
  if (redisUrl && !publicAddress)
    throw new Error('With REDIS_URL each process needs its own PUBLIC_ADDRESS, "host:port".')
  const limits = new AddressLimits(proxies)
  const signalling = new Signalling(limits)
  // Without synchronous events, a client that guesses codes is stopped before its next message is read.
  const sockets = new WebSocketServer({
    noServer: true,
    maxPayload: LONGEST_MESSAGE,
    allowSynchronousEvents: false,
    maxFragments: 99, // empty ones cost time too
  })

  /** Finds out as whom the caller may open a socket. Returns what to do with the socket then, or null if it may not. */
  async function admit(request: IncomingMessage, socket: Duplex): Promise<((socket: WebSocket) => unknown) | null> {
    const address = limits.addressOf(request)
    const share = limits.shareOf(address)
    const [path, search] = (request.url ?? '').split('?')
    const query = new URLSearchParams(search)
    if (!(await limits.countSocket(address, socket))) return null
    await share.turn(SOCKET_MS)
    if (!path.endsWith('/peer/peerjs')) return findSeat(path, query, share)
    const [name, token] = [query.get('id'), query.get('token')]
    const isWelcome = v.is(word, name) && v.is(word, token) && (await limits.mayTryCodes(address))
    return isWelcome ? (socket) => signalling.enter({ name, token, socket, address }) : null
  }

  const http = createServer({ requestTimeout: REQUEST_MS, connectionsCheckingInterval: 5000 }, (request, response) => {
    // Players and proxies wait for each answer before they send the next request.
    if (!response.socket) return request.destroy()
    answer(limits, request, response).catch((error) => {
      logError(error)
      if (!response.headersSent) response.writeHead(500)
      response.end()
    })
  })
  http.on('upgrade', (request, socket, head) => {
    socket.on('error', () => socket.destroy()) // without a listener, an error would end the process
    admit(request, socket)
      .then((enter) => (enter ? sockets.handleUpgrade(request, socket, head, enter) : refuse(socket)))
      .catch((error) => {
        logError(error)
        socket.destroy()
      })
  })

  const game = new Server({
    greet: false,
    logger: { ...console, info() {}, debug() {}, warn: logError, error: logError },
    gracefullyShutdown: false,
    // The library starts the HTTP server, but doesn't see its requests.
    transport: {
      listen: (port: number, _host: unknown, _backlog: unknown, done: () => void) =>
        http.once('error', done).listen(port, done),
      shutdown() {},
    } as unknown as Transport,
    ...(redisUrl && { presence: new RedisPresence(redisUrl), driver: new RedisDriver(redisUrl), publicAddress }),
  })
  game.define('game', FlightRoom, { limits } as RoomOptions) // `answer` passes the others
  await Promise.race([game.listen(port), redisUrl ? redisTimeout(redisUrl) : new Promise<never>(() => {})])
  return {
    port: (http.address() as AddressInfo).port,
    /** Ends all rooms. Browsers reconnect to the signalling by themselves when the server is back. */
    async close() {
      http.close() // first, since the library would wait for rooms that are opened meanwhile
      await game.gracefullyShutdown(false)
      for (const socket of sockets.clients) socket.close()
    },
  }
}

const refuse = (socket: Duplex) =>
  socket.end('HTTP/1.1 403 Forbidden\r\nconnection: close\r\n\r\n', () => socket.destroy())

const redisTimeout = (redisUrl: string) =>
  new Promise<never>((_, reject) =>
    setTimeout(reject, REDIS_WAIT_MS, new Error(`There is no Redis at ${new URL(redisUrl).host}.`)),
  )
