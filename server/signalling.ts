import type { IncomingMessage, Server } from 'node:http'
import type { Duplex } from 'node:stream'
import { ExpressPeerServer, type IClient } from 'peer'
import { type WebSocket, WebSocketServer } from 'ws'
import type { AddressLimits } from './AddressLimits'
import { cutOff, limitMessages } from './limitMessages'

const LONGEST_SIGNAL = 64 * 1024 // bytes

/** Where browsers find one another before they talk directly. Each has a name here; a host's is the code of its game. */
export function createSignalling(http: Server, limits: AddressLimits) {
  // One message at a time: whoever guesses codes is stopped before the next one is looked at.
  const sockets = new WebSocketServer({ noServer: true, maxPayload: LONGEST_SIGNAL, allowSynchronousEvents: false })
  const addresses = new WeakMap<WebSocket, string | null>()
  const clients = new Map<string, IClient>()
  const lastWrongNames = new WeakMap<IClient, string>()

  const app = ExpressPeerServer(http, {
    createWebSocketServer: () => sockets,
    expire_timeout: 1000, // a wrong code is known to be wrong after a second
    cleanup_out_msgs: 500,
  })
  app.on('error', (error) => {
    // Unheard, it would end the process. What is no message at all isn't worth a webSocket.
    if (!(error instanceof SyntaxError)) console.warn('[peer]', error.message)
  })
  app.on('connection', (client) => {
    // A host that is back before its old webSocket is known to be dead would not be told that it is.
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

  /** False: whoever calls has guessed too often. A name that is taken tells as much as one that isn't there. */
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
