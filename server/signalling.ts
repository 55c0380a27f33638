import type { IncomingMessage, Server } from 'node:http'
import type { Duplex } from 'node:stream'
import { ExpressPeerServer, type IClient } from 'peer'
import { type WebSocket, WebSocketServer } from 'ws'
import type { AddressLimits } from './AddressLimits'
import { cutOff, limitMessages } from './limitMessages'

const LONGEST_SIGNAL = 64 * 1024 // bytes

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
  app.on('error', (error) => {
    // Without a listener, an error would end the process. Messages that aren't JSON are not worth logging.
    if (!(error instanceof SyntaxError)) console.warn('[peer]', error.message)
  })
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

  return {
    app,
    mayEnter,
    enter(request: IncomingMessage, socket: Duplex, head: Buffer, address: string | null): void {
      sockets.handleUpgrade(request, socket, head, (webSocket) => {
        addresses.set(webSocket, address)
        limitMessages(webSocket)
        sockets.emit('connection', webSocket, request)
      })
    },
    close(): void {
      for (const socket of sockets.clients) socket.close()
    },
  }
}
