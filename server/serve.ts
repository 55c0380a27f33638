import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Duplex } from 'node:stream'
import { matchMaker, Server } from '@colyseus/core'
import { RedisDriver } from '@colyseus/redis-driver'
import { RedisPresence } from '@colyseus/redis-presence'
import { WebSocketTransport } from '@colyseus/ws-transport'
import express from 'express'
import { Callers } from './Callers'
import { FlightRoom } from './FlightRoom'
import { limitMessages } from './limitMessages'
import { createSignalling } from './signalling'

export interface ServerOptions {
  /** 0: any that is free. */
  port: number
  /** Several processes share their rooms through it. */
  redisUrl?: string
  /** "host:port" of this very process: a room is joined where it lives. */
  publicAddress?: string
  /** How many stand before this server and tell it for whom they call. */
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

/** Whoever enters a room has asked for a seat before. */
function hasSeat({ url = '' }: IncomingMessage): boolean {
  const { pathname, searchParams } = new URL(url, 'ws://here')
  const room = matchMaker.getLocalRoomById(pathname.split('/').at(-1) ?? '')
  return !!room?.hasReservedSeat(searchParams.get('sessionId') ?? '', searchParams.get('reconnectionToken') ?? '')
}

const { controller } = matchMaker
const invoke = controller.invokeMethod.bind(controller)

/** Phones ask for a room before they enter it. */
function limitRequests(callers: Callers): void {
  controller.exposedMethods = ['create', 'joinById', 'reconnect']
  controller.invokeMethod = async (method, room, options, context) => {
    const address = context?.req ? callers.addressOf(context.req) : null
    const ask = () => invoke(method, room, options, context)
    if (method !== 'create') return callers.tryCode(address, ask)
    await callers.countRoom(address)
    return ask()
  }
}

/**
 * One port for rooms, for players who look for one another (`/peer`), and for whoever asks how it is (`/health`). A proxy
 * may put all of it under a path of its own.
 */
export async function serve({ port, redisUrl, publicAddress, proxies = 0 }: ServerOptions) {
  if (redisUrl && !publicAddress)
    throw new Error('With REDIS_URL each process needs its own PUBLIC_ADDRESS, "host:port".')
  const pages = express().disable('x-powered-by')
  const http = createServer((request, response) =>
    request.url?.endsWith('/health') ? answerHealth(response) : pages(request, response),
  )
  const callers = new Callers(proxies)
  const signalling = createSignalling(http, callers)
  pages.use('/peer', signalling.pages)

  const game = new Server({
    greet: false,
    logger: { ...console, info() {}, debug() {} }, // a line for each player who comes back in vain
    gracefullyShutdown: false,
    transport: new RoomTransport({ server: http, maxPayload: LONGEST_REQUEST }),
    ...(redisUrl && { presence: new RedisPresence(redisUrl), driver: new RedisDriver(redisUrl), publicAddress }),
  })
  limitRequests(callers)
  game.define('game', FlightRoom)

  // Both want the same upgrades, and each would end the other's.
  const [toRooms] = http.listeners('upgrade')
  async function welcome(request: IncomingMessage, socket: Duplex, head: Buffer): Promise<void> {
    const address = callers.addressOf(request)
    const isPeer = /\/peer\/peerjs\?/.test(request.url ?? '')
    const isCounted = await callers.countSocket(address, socket)
    const isWelcome = isCounted && (isPeer ? await signalling.mayEnter(request, address) : hasSeat(request))
    if (!isWelcome) refuse(socket)
    else if (isPeer) signalling.enter(request, socket, head, address)
    else toRooms.call(http, request, socket, head)
  }
  http.removeAllListeners('upgrade').on('upgrade', (request, socket, head) => {
    socket.on('error', () => socket.destroy()) // nobody else listens yet
    welcome(request, socket, head).catch(() => socket.destroy()) // not even its address makes sense
  })
  const [answer] = http.listeners('request')
  http.removeAllListeners('request').on('request', (request: IncomingMessage, response: ServerResponse) => {
    const length = request.method === 'POST' ? Number(request.headers['content-length'] ?? Number.POSITIVE_INFINITY) : 0
    if (length <= LONGEST_REQUEST) return answer.call(http, request, response)
    response.writeHead(413, { connection: 'close' }).end()
  })

  await Promise.race([game.listen(port), redisUrl ? giveUp(redisUrl) : new Promise<never>(() => {})])
  return {
    port: (http.address() as AddressInfo).port,
    /** Sends all players of rooms home. Those who wait for others look for the next server by themselves. */
    async close() {
      signalling.close()
      await game.gracefullyShutdown(false)
    },
  }
}

const refuse = (socket: Duplex) =>
  socket.end('HTTP/1.1 403 Forbidden\r\nconnection: close\r\n\r\n', () => socket.destroy())

const giveUp = (redisUrl: string) =>
  new Promise<never>((_, reject) =>
    setTimeout(reject, REDIS_WAIT_MS, new Error(`There is no Redis at ${new URL(redisUrl).host}.`)),
  )
