import type { IncomingMessage, Server } from 'node:http'
import type { Duplex } from 'node:stream'
import { ExpressPeerServer, type IClient } from 'peer'
import { type WebSocket, WebSocketServer } from 'ws'
import type { Callers } from './Callers'
import { cutOff, limitMessages } from './limitMessages'

const LONGEST_SIGNAL = 64 * 1024 // bytes

/** Where browsers find one another before they talk directly. Each has a name here; a host's is the code of its game. */
export function createSignalling(http: Server, callers: Callers) {
  // One message at a time: whoever guesses codes is stopped before the next one is looked at.
  const sockets = new WebSocketServer({ noServer: true, maxPayload: LONGEST_SIGNAL, allowSynchronousEvents: false })
  const addresses = new WeakMap<WebSocket, string | null>()
  const clients = new Map<string, IClient>()
  const lastWrongNames = new WeakMap<IClient, string>()

  const pages = ExpressPeerServer(http, {
    createWebSocketServer: () => sockets,
    expire_timeout: 1000, // a wrong code is known to be wrong after a second
    cleanup_out_msgs: 500,
  })
  pages.on('error', (error) => {
    // Unheard, it would end the process. What is no message at all isn't worth a line.
    if (!(error instanceof SyntaxError)) console.warn('[peer]', error.message)
  })
  pages.on('connection', (client) => {
    // A host that is back before its old line is known to be dead would not be told that it is.
    if (clients.get(client.getId()) === client) client.send({ type: 'OPEN' })
    clients.set(client.getId(), client)
  })
  pages.on('disconnect', (client) => {
    if (clients.get(client.getId()) === client) clients.delete(client.getId())
  })
  pages.on('message', async (client, { dst }) => {
    if (!dst || clients.has(dst) || lastWrongNames.get(client) === dst) return
    lastWrongNames.set(client, dst)
    const socket = client.getSocket()
    if (socket && !(await callers.countWrongCode(addresses.get(socket) ?? null))) cutOff(socket)
  })

  /** False: whoever calls has guessed too often. A name that is taken tells as much as one that isn't there. */
  async function mayEnter(request: IncomingMessage, address: string | null): Promise<boolean> {
    const { searchParams } = new URL(request.url ?? '', 'ws://here')
    const owner = clients.get(searchParams.get('id') ?? '')
    if (owner && owner.getToken() !== searchParams.get('token')) return callers.countWrongCode(address)
    return callers.mayTryCodes(address)
  }

  return {
    pages,
    mayEnter,
    enter(request: IncomingMessage, socket: Duplex, head: Buffer, address: string | null): void {
      sockets.handleUpgrade(request, socket, head, (line) => {
        addresses.set(line, address)
        limitMessages(line)
        sockets.emit('connection', line, request)
      })
    },
    close(): void {
      for (const socket of sockets.clients) socket.close()
    },
  }
}
