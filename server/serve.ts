import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Duplex } from 'node:stream'
import { matchMaker, Server } from '@colyseus/core'
import { RedisDriver } from '@colyseus/redis-driver'
import { RedisPresence } from '@colyseus/redis-presence'
import { WebSocketTransport } from '@colyseus/ws-transport'
import express, { type ErrorRequestHandler } from 'express'
import { AddressLimits } from './AddressLimits'
import { FlightRoom } from './FlightRoom'
import { limitMessages } from './limitMessages'
import { createSignalling } from './signalling'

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

const LONGEST_REQUEST = 4096 // bytes
const REDIS_WAIT_MS = 5000

class RoomTransport extends WebSocketTransport {
  constructor(options: ConstructorParameters<typeof WebSocketTransport>[0]) {
    super(options)
    this.wss.on('connection', limitMessages)
  }
}

function answerHealth(response: ServerResponse): void {
  const { roomCount, ccu } = matchMaker.stats.local
  response.writeHead(200, { 'content-type': 'application/json', 'access-control-allow-origin': '*' })
  response.end(JSON.stringify({ rooms: roomCount, players: ccu }))
}

/**
 * Answers requests that failed. Without it, Express would send the stack trace to the caller, and log malformed
 * addresses too.
 */
const answerError: ErrorRequestHandler = (error, _request, response, _next) => {
  const isMalformed = error.status === 400
  if (!isMalformed) console.error(error)
  response.sendStatus(isMalformed ? 400 : 500)
}

/** Whether the socket's player has reserved a seat in its room, as every player has to first. */
function hasSeat({ url = '' }: IncomingMessage): boolean {
  const { pathname, searchParams } = new URL(`ws://here/${url}`)
  const [, code = ''] = /\/[\w-]+\/([\w-]+)$/.exec(pathname) ?? [] // as the library, which logs what it doesn't find
  const room = matchMaker.getLocalRoomById(code)
  return !!room?.hasReservedSeat(searchParams.get('sessionId') ?? '', searchParams.get('reconnectionToken') ?? '')
}

const { controller } = matchMaker
const invoke = controller.invokeMethod.bind(controller)

/** Applies the address limits to the HTTP requests with which phones open and join rooms. */
function limitRequests(limits: AddressLimits): void {
  controller.exposedMethods = ['create', 'joinById', 'reconnect']
  controller.invokeMethod = async (method, room, options, context) => {
    const address = context?.req ? limits.addressOf(context.req) : null
    const kept = method === 'joinById' ? {} : options // the library keeps them with every reserved seat
    const ask = () => invoke(method, room, kept, context)
    if (method !== 'create') return limits.tryCode(address, ask)
    await limits.countRoom(address)
    return ask()
  }
}

/**
 * Starts the server. One port serves the rooms, the signalling for browsers (`/peer`) and a status report (`/health`).
 * A proxy may put all of them under a path of its own.
 */
export async function serve({ port, redisUrl, publicAddress, proxies = 0 }: ServerOptions) {
  if (redisUrl && !publicAddress)
    throw new Error('With REDIS_URL each process needs its own PUBLIC_ADDRESS, "host:port".')
  const app = express().disable('x-powered-by')
  const http = createServer((request, response) =>
    request.url?.endsWith('/health') ? answerHealth(response) : app(request, response),
  )
  const limits = new AddressLimits(proxies)
  const signalling = createSignalling(http, limits)
  app.use('/peer', signalling.app).use(answerError)

  const game = new Server({
    greet: false,
    logger: { ...console, info() {}, debug() {} }, // would log every player who fails to reconnect
    gracefullyShutdown: false,
    transport: new RoomTransport({ server: http, maxPayload: LONGEST_REQUEST }),
    ...(redisUrl && { presence: new RedisPresence(redisUrl), driver: new RedisDriver(redisUrl), publicAddress }),
  })
  limitRequests(limits)
  game.define('game', FlightRoom)

  // Rooms and signalling both handle every upgrade to a WebSocket, and would close each other's. So this calls one of
  // them.
  const [toRooms] = http.listeners('upgrade')
  async function welcome(request: IncomingMessage, socket: Duplex, head: Buffer): Promise<void> {
    const address = limits.addressOf(request)
    const isPeer = /\/peer\/peerjs\?/.test(request.url ?? '')
    const isCounted = await limits.countSocket(address, socket)
    const isWelcome = isCounted && (isPeer ? await signalling.mayEnter(request, address) : hasSeat(request))
    if (!isWelcome) refuse(socket)
    else if (isPeer) signalling.enter(request, socket, head, address)
    else toRooms.call(http, request, socket, head)
  }
  http.removeAllListeners('upgrade').on('upgrade', (request, socket, head) => {
    socket.on('error', () => socket.destroy()) // without a listener, an error would end the process
    welcome(request, socket, head).catch(() => socket.destroy()) // the request may be malformed
  })
  const [answer] = http.listeners('request')
  http.removeAllListeners('request').on('request', (request: IncomingMessage, response: ServerResponse) => {
    const length = request.method === 'POST' ? Number(request.headers['content-length'] ?? Number.POSITIVE_INFINITY) : 0
    if (length <= LONGEST_REQUEST) return answer.call(http, request, response)
    response.writeHead(413, { connection: 'close' }).end()
  })

  await Promise.race([game.listen(port), redisUrl ? redisTimeout(redisUrl) : new Promise<never>(() => {})])
  return {
    port: (http.address() as AddressInfo).port,
    /** Ends all rooms. Browsers reconnect to the signalling by themselves when the server is back. */
    async close() {
      signalling.close()
      await game.gracefullyShutdown(false)
    },
  }
}

const refuse = (socket: Duplex) =>
  socket.end('HTTP/1.1 403 Forbidden\r\nconnection: close\r\n\r\n', () => socket.destroy())

const redisTimeout = (redisUrl: string) =>
  new Promise<never>((_, reject) =>
    setTimeout(reject, REDIS_WAIT_MS, new Error(`There is no Redis at ${new URL(redisUrl).host}.`)),
  )
