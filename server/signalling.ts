import type { IncomingMessage, Server } from 'node:http'
import type { Duplex } from 'node:stream'
import { ExpressPeerServer, type IClient } from 'peer'
import * as v from 'valibot'
import { type RawData, type WebSocket, WebSocketServer } from 'ws'
import type { AddressLimits } from './AddressLimits'
import { cutOff, limitMessages } from './limitMessages'

const LONGEST_SIGNAL = 64 * 1024 // bytes

/** Lists and objects in a signal. PeerJS sends three. The library disconnects the host if they are nested too deeply. */
const MAX_PARTS = 20
/** An offer counts as this many characters more, since it occupies the host's browser. */
const OFFER_COST = 2 ** 14

/** Signals that the library can handle. Others would be logged, or end the process. */
const signalSchema = v.pipe(
  v.string(),
  v.check((text) => text.split(/[[{]/, MAX_PARTS + 2).length <= MAX_PARTS + 1),
  v.parseJson(),
  v.object({ type: v.unknown(), dst: v.optional(v.pipe(v.string(), v.maxLength(64))) }),
)

/**
 * Creates the signalling server, through which browsers find each other before they connect directly. Each registers a
 * name; a host's is the code of its game.
 */
export function createSignalling(http: Server, limits: AddressLimits) {
  // Without synchronous events, a client that guesses codes is stopped before its next message is read.
  const sockets = new WebSocketServer({ noServer: true, maxPayload: LONGEST_SIGNAL, allowSynchronousEvents: false })
  const addresses = new WeakMap<WebSocket, string | null>()
  const clients = new Map<string, IClient>()
  const lastWrongNames = new WeakMap<IClient, string>()

  const app = ExpressPeerServer(http, {
    createWebSocketServer: () => sockets,
    expire_timeout: 1000, // a player learns after a second that a code is wrong
    cleanup_out_msgs: 500,
  })
  app.on('error', (error) => console.warn('[peer]', error.message)) // without a listener, it would end the process
  app.on('connection', (client) => {
    // The library greets only new clients. One that reconnects before its old socket has closed needs the greeting too.
    if (clients.get(client.getId()) === client) client.send({ type: 'OPEN' })
    clients.set(client.getId(), client)
  })
  app.on('disconnect', (client) => {
    if (clients.get(client.getId()) === client) clients.delete(client.getId())
  })
  app.on('message', async (client, { dst }) => {
    if (!dst || clients.has(dst) || lastWrongNames.get(client) === dst) return
    lastWrongNames.set(client, dst)
    const socket = client.getSocket()
    if (socket && !(await limits.countWrongCode(addresses.get(socket) ?? null))) cutOff(socket)
  })

  /**
   * Whether a client may register. It may not after too many wrong codes. Asking for a name that is taken counts as
   * one, because the refusal shows that the name exists.
   */
  async function mayEnter(request: IncomingMessage, address: string | null): Promise<boolean> {
    const { searchParams } = new URL(request.url ?? '', 'ws://here')
    const owner = clients.get(searchParams.get('id') ?? '')
    if (owner && owner.getToken() !== searchParams.get('token')) return limits.countWrongCode(address)
    return limits.mayTryCodes(address)
  }

  /** Whether a client may send a signal. Those to names that nobody has are kept for a second, and count too. */
  async function maySend(data: RawData, address: string | null): Promise<boolean> {
    const text = String(data)
    const { success, output } = v.safeParse(signalSchema, text)
    if (!success || !output.dst) return success
    const isHeard = output.type === 'OFFER' && clients.has(output.dst)
    return limits.countSignal(address, output.dst, text.length + (isHeard ? OFFER_COST : 0))
  }

  return {
    app,
    mayEnter,
    enter(request: IncomingMessage, socket: Duplex, head: Buffer, address: string | null): void {
      sockets.handleUpgrade(request, socket, head, (webSocket) => {
        addresses.set(webSocket, address)
        sockets.emit('connection', webSocket, request)
        const [receive] = webSocket.listeners('message') // there is none if the library has refused the client
        webSocket.removeAllListeners('message').on('message', async (data) => {
          if (await maySend(data, address)) receive?.call(webSocket, data)
          else cutOff(webSocket)
        })
        limitMessages(webSocket)
      })
    },
    close(): void {
      for (const socket of sockets.clients) socket.close()
    },
  }
}
