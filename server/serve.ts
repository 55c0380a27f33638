import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { matchMaker, Server } from '@colyseus/core'
import { RedisDriver } from '@colyseus/redis-driver'
import { RedisPresence } from '@colyseus/redis-presence'
import { WebSocketTransport } from '@colyseus/ws-transport'
import express from 'express'
import { ExpressPeerServer } from 'peer'
import { type WebSocket, WebSocketServer } from 'ws'
import { FlightRoom } from './FlightRoom'

export interface ServerOptions {
  /** 0: any that is free. */
  port: number
  /** Several processes share their rooms through it. */
  redisUrl?: string
  /** "host:port" of this very process: a room is joined where it lives. */
  publicAddress?: string
}

const LONGEST_REQUEST = 4096 // bytes
const LONGEST_SIGNAL = 64 * 1024
/** A player sends some 25, and a coo over a flock a hundred at once. */
const MESSAGES_A_SECOND = 400
const REDIS_WAIT_MS = 5000

/** Whoever sends more is cut off: what waits in the line must not be read either. */
function limitMessages(socket: WebSocket): void {
  let count = 0
  const second = setInterval(() => {
    count = 0
  }, 1000)
  socket.on('close', () => clearInterval(second))
  socket.on('message', () => {
    if (++count > MESSAGES_A_SECOND) socket.removeAllListeners('message').terminate()
  })
}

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

/** One port for rooms, for players who look for one another (`/peer`), and for whoever asks how it is (`/health`). */
export async function serve({ port, redisUrl, publicAddress }: ServerOptions) {
  if (redisUrl && !publicAddress)
    throw new Error('With REDIS_URL each process needs its own PUBLIC_ADDRESS, "host:port".')
  const pages = express().disable('x-powered-by')
  const http = createServer((request, response) =>
    request.url === '/health' ? answerHealth(response) : pages(request, response),
  )

  const peerSockets = new WebSocketServer({ noServer: true, maxPayload: LONGEST_SIGNAL }).on(
    'connection',
    limitMessages,
  )
  const signalling = ExpressPeerServer(http, {
    createWebSocketServer: () => peerSockets,
    expire_timeout: 1000, // a wrong code is known to be wrong after a second
    cleanup_out_msgs: 500,
  })
  signalling.on('error', (error) => console.warn('[peer]', error.message)) // unheard, it would end the process
  pages.use('/peer', signalling)

  const game = new Server({
    greet: false,
    gracefullyShutdown: false,
    transport: new RoomTransport({ server: http, maxPayload: LONGEST_REQUEST }),
    ...(redisUrl && { presence: new RedisPresence(redisUrl), driver: new RedisDriver(redisUrl), publicAddress }),
  })
  matchMaker.controller.exposedMethods = ['create', 'joinById', 'reconnect']
  game.define('game', FlightRoom)

  // Both want the same upgrades, and each would end the other's.
  const [toRooms] = http.listeners('upgrade')
  http.removeAllListeners('upgrade').on('upgrade', (request, socket, head) => {
    if (!request.url?.startsWith('/peer/')) return toRooms.call(http, request, socket, head)
    peerSockets.handleUpgrade(request, socket, head, (peer) => peerSockets.emit('connection', peer, request))
  })
  const [answer] = http.listeners('request')
  http.removeAllListeners('request').on('request', (request: IncomingMessage, response: ServerResponse) => {
    const length = request.method === 'POST' ? Number(request.headers['content-length'] ?? Number.POSITIVE_INFINITY) : 0
    if (length <= LONGEST_REQUEST) return answer.call(http, request, response)
    response.writeHead(413, { connection: 'close' }).end()
  })

  await Promise.race([game.listen(port), redisUrl ? giveUp(redisUrl) : new Promise<never>(() => {})])
  return { port: (http.address() as AddressInfo).port, close: () => game.gracefullyShutdown(false) }
}

const giveUp = (redisUrl: string) =>
  new Promise<never>((_, reject) =>
    setTimeout(reject, REDIS_WAIT_MS, new Error(`There is no Redis at ${new URL(redisUrl).host}.`)),
  )
