import { randomUUID } from 'node:crypto'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { text } from 'node:stream/consumers'
import { matchMaker, ServerError } from '@colyseus/core'
import * as v from 'valibot'
import { readGame } from '@/net/messages'
import type { AddressLimits } from './AddressLimits'
import { json, word } from './formats'

const LONGEST_REQUEST = 4096 // bytes
/** How long the server is busy with a request, in milliseconds. */
const REQUEST_MS = 0.1
/** What it takes longer when it opens a room, which also has to be closed. */
const ROOM_MS = 1
/** Refusals for which the library throws plain errors, since another process runs the room or is gone. */
const REFUSAL = /^(server-full|process \S+ is not available\.|\S+ is already full\.)$/

/** Opens a room for a phone, or gives it a seat in one. `code` is that of the room. */
async function reserveSeat(limits: AddressLimits, address: string | null, action: string, code: string, body: string) {
  const { output: options } = v.safeParse(json, body)
  if (action === 'create') {
    const game = readGame(options)
    if (!game) throw new ServerError(400, 'There is no such game.')
    if (!(await limits.mayOpenRoom(address))) throw new ServerError(429, 'server-full')
    await limits.shareOf(address).turn(ROOM_MS)
    return matchMaker.create('game', { ...game, address })
  }
  if (action === 'joinById') return limits.tryCode(address, () => matchMaker.joinById(code))
  const returning = v.safeParse(v.object({ reconnectionToken: word }), options)
  if (!returning.success) throw new ServerError(400, 'There is no such seat.')
  return limits.tryCode(address, () => matchMaker.reconnect(code, returning.output))
}

/** Answers a request. Phones read errors from the answer's text, whose status is 200 then too. */
export async function answer(limits: AddressLimits, request: IncomingMessage, response: ServerResponse): Promise<void> {
  const address = limits.addressOf(request)
  await limits.shareOf(address).turn(REQUEST_MS)
  const { method, headers, url = '' } = request
  const [path] = url.split('?')
  const reply = (status: number, body?: object | string) =>
    response
      .writeHead(status, {
        'access-control-allow-origin': headers.origin ?? '*',
        'access-control-allow-credentials': 'true',
        'access-control-allow-headers': 'accept, content-type',
        'content-type': typeof body === 'string' ? 'text/plain' : 'application/json',
      })
      .end(typeof body === 'string' ? body : JSON.stringify(body))
  if (method === 'OPTIONS') return void reply(204)
  if (path.endsWith('/health')) {
    const { roomCount, ccu } = matchMaker.stats.local
    return void reply(200, { rooms: roomCount, players: ccu })
  }
  if (path.endsWith('/peer/peerjs/id')) return void reply(200, randomUUID())
  const [, action, code] = /\/matchmake\/(create|joinById|reconnect)\/(\w{1,9})$/.exec(path) ?? []
  if (method !== 'POST' || !action) return void reply(404, { error: 'not found' })
  if (!(Number(headers['content-length']) <= LONGEST_REQUEST))
    return void response.writeHead(413, { connection: 'close' }).end()
  const body = await text(request).catch(() => '') // the caller may be gone
  try {
    reply(200, await reserveSeat(limits, address, action, code, body))
  } catch (error) {
    const { code, message } = error as ServerError
    if (!(error instanceof ServerError) && !REFUSAL.test(message)) throw error
    reply(200, { code, error: message })
  }
}
