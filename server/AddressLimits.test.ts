import { get, type IncomingMessage } from 'node:http'
import { matchMaker } from '@colyseus/core'
import express from 'express'
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { AddressLimits } from './AddressLimits'
import { serve } from './serve'

test.each([
  { proxies: 0, socket: '::ffff:192.168.1.7', counts: null },
  { proxies: 0, socket: '127.0.0.1', forwarded: '203.0.113.5', counts: null },
  { proxies: 0, socket: '203.0.113.5', forwarded: '198.51.100.1', counts: '203.0.113.5' },
  { proxies: 1, socket: '127.0.0.1', forwarded: '198.51.100.1, 203.0.113.5', counts: '203.0.113.5' },
  { proxies: 2, socket: '10.0.0.1', forwarded: '198.51.100.1, 203.0.113.5, 10.0.0.2', counts: '203.0.113.5' },
  { proxies: 0, socket: '2001:db8:1:2:3:4:5:6', counts: '32.1.13.184.0.1.0.2' },
])('$socket for $forwarded behind $proxies proxies counts as $counts', ({ proxies, socket, forwarded, counts }) => {
  const request = { socket: { remoteAddress: socket }, headers: { 'x-forwarded-for': forwarded } }
  expect(new AddressLimits(proxies).addressOf(request as unknown as IncomingMessage)).toBe(counts)
})

describe('one address', () => {
  const attacker = '203.0.113.5'
  const friend = '198.51.100.1'
  let server: Awaited<ReturnType<typeof serve>>
  const sockets: WebSocket[] = []
  const log = vi.fn()
  beforeAll(async () => {
    vi.spyOn(console, 'warn').mockImplementation(log)
    vi.spyOn(console, 'error').mockImplementation(log)
    server = await serve({ port: 0, proxies: 1 })
  })
  afterAll(async () => {
    for (const socket of sockets) socket.terminate()
    await server.close()
    vi.restoreAllMocks()
  })

  async function ask(what: string, address: string, body = {}) {
    const response = await fetch(`http://127.0.0.1:${server.port}/matchmake/${what}`, {
      method: 'POST',
      headers: { 'content-type': 'application/json', 'x-forwarded-for': address },
      body: JSON.stringify(body),
    })
    const { error = 'in', room, sessionId } = await response.json()
    return { answer: error as string, code: room?.roomId as string, seat: sessionId as string }
  }

  /** Opens the signalling socket of a browser. */
  function open(address: string, id = `${address}-${sockets.length}`.replaceAll('.', '-')) {
    const url = `ws://127.0.0.1:${server.port}/peer/peerjs?key=peerjs&token=x${sockets.length}&id=${id}`
    const socket = new WebSocket(url, { headers: { 'x-forwarded-for': address } })
    sockets.push(socket)
    return new Promise<WebSocket | null>((resolve) => {
      socket.on('open', () => resolve(socket)).on('error', () => resolve(null))
    })
  }

  async function countAnswers(answers: Promise<{ answer: string }>[]) {
    const counts: Record<string, number> = {}
    for (const { answer } of await Promise.all(answers)) counts[answer] = (counts[answer] ?? 0) + 1
    return counts
  }
  const times = <Result>(count: number, act: (index: number) => Result) =>
    Array.from({ length: count }, (_, i) => act(i))

  test('may hold a hundred sockets, and open a new one for each that it closes', async () => {
    const held = (await Promise.all(times(150, () => open(attacker)))).filter((socket) => socket !== null)
    expect(held).toHaveLength(100)
    expect(await open(friend)).not.toBeNull()
    for (const socket of held) socket.close()
    await expect.poll(() => open(attacker)).not.toBeNull()
  })

  test('cannot stop the server with malformed requests, nor fill its log', async () => {
    const { port } = server
    const { code, seat } = await ask('create/game', friend, { city: 'paris', gameMode: 'soulmate' })
    for (const path of [
      `/${code}?sessionId=${seat}`,
      '//:x/peer/peerjs?id=x',
      '//',
      'x',
      '/peer/peerjs?id=%',
      '/%/%?sessionId=%',
    ]) {
      const headers = { connection: 'upgrade', upgrade: 'websocket', 'sec-websocket-version': '13' }
      const request = get({ port, path, headers: { ...headers, 'sec-websocket-key': 'x'.repeat(22).concat('==') } })
      await new Promise((resolve) => request.on('error', resolve).on('upgrade', resolve).on('response', resolve))
      request.destroy()
    }
    const answer = await fetch(`http://127.0.0.1:${port}/peer/%ff`)
    expect([answer.status, await answer.text()]).toEqual([400, 'Bad Request'])
    expect((await fetch(`http://127.0.0.1:${port}/health`)).ok).toBe(true)
    expect(log).not.toHaveBeenCalled()
  })

  test('is cut off at a malformed message, of which the log says nothing', async () => {
    const browser = (message: string) => ({ message, url: `peer/peerjs?key=peerjs&token=x&id=bad${message.length}` })
    const phone = async (...bytes: number[]) => {
      const { code, seat } = await ask('create/game', friend, { city: 'paris', gameMode: 'soulmate' })
      return { message: Buffer.from(bytes), url: `x/${code}?sessionId=${seat}` }
    }
    const unconfirmed = await phone(17, 0xa1, 0x41, 0x31) // would get all answers into the server's memory
    for (const { message, url } of [
      unconfirmed,
      browser('{'),
      browser('null'),
      browser('{"type":"OFFER","dst":{"toString":0}}'), // would end the process after a second
      browser(`{"type":"OFFER","payload":${'['.repeat(9000)}${']'.repeat(9000)}}`), // would disconnect the host
      browser('x'.repeat(70_000)),
      await phone(17, 0xa1, 0x41, 0x7b), // the content ends too early
      await phone(17, 0xa2, 0xff, 0xff, 0x31), // a type that isn't text
      await phone(13, 0xa1, 0x41, ...Array(40).fill([0xdd, 1, 0xff, 0xff, 0xff]).flat()), // lists of 33 million elements
      await phone(...Array(5000).fill(13)),
    ]) {
      const socket = new WebSocket(`ws://127.0.0.1:${server.port}/${url}`)
      await new Promise((resolve) => socket.once(url.startsWith('x') ? 'message' : 'open', resolve))
      const isCut = new Promise((resolve) => socket.on('close', resolve))
      if (url.startsWith('x') && url !== unconfirmed.url) socket.send(Buffer.of(10)) // as phones do when they have joined
      socket.send(message)
      await isCut
    }
    expect(log).not.toHaveBeenCalled()
  })

  test('is cut off when it reads nothing of what it gets', async () => {
    const reader = await open(friend, 'DEAF22')
    reader?.pause()
    const message = JSON.stringify({ type: 'OFFER', dst: 'DEAF22', payload: 'x'.repeat(60_000) })
    const strangers = await Promise.all(times(100, (i) => open(`192.0.2.${i}`)))
    for (const stranger of strangers) times(4, () => stranger?.send(message)) // who sends more is cut off himself
    const write = () => reader?.send('{"type":"HEARTBEAT"}', () => {}) // shows whether the server still listens
    await expect.poll(() => write() ?? reader?.readyState, { timeout: 10_000 }).toBe(WebSocket.CLOSED)
  })

  test('is cut off when it does not confirm that it has joined a room', async () => {
    const { code, seat } = await ask('create/game', friend, { city: 'paris', gameMode: 'soulmate' })
    const socket = new WebSocket(`ws://127.0.0.1:${server.port}/x/${code}?sessionId=${seat}`)
    await new Promise((resolve) => socket.once('message', resolve))
    const isCut = new Promise((resolve) => socket.on('close', resolve))
    const room = matchMaker.getLocalRoomById(code)
    times(60, () => room.broadcast('playerCooed', { playerId: 'x'.repeat(50_000) }))
    await isCut
  })

  test('learns nothing about errors of the server, which are logged', async () => {
    const broken = vi.spyOn(express.response, 'contentType').mockImplementation(() => {
      throw new Error('secret')
    })
    const answer = await fetch(`http://127.0.0.1:${server.port}/peer/peerjs/id`)
    expect([answer.status, await answer.text()]).toEqual([500, 'Internal Server Error'])
    expect(log).toHaveBeenCalledExactlyOnceWith(new Error('secret'))
    log.mockClear()
    broken.mockRestore()
  })

  test('may open fifty rooms', async () => {
    const game = { city: 'paris', gameMode: 'soulmate' }
    expect(await countAnswers(times(80, () => ask('create/game', attacker, game)))).toEqual({
      in: 50,
      'server-full': 30,
    })
    expect((await ask('create/game', friend, game)).answer).toBe('in')
  })

  test('cannot fill a room by reserving seats', async () => {
    const { code } = await ask('create/game', friend, { city: 'paris', gameMode: 'soulmate' })
    await Promise.all(times(50, () => ask(`joinById/${code}`, attacker)))
    expect((await ask(`joinById/${code}`, friend)).answer).toBe('in')
  })

  test('may try two hundred codes a minute, of phones and browsers together', async () => {
    const { code } = await ask('create/game', friend, { city: 'paris', gameMode: 'soulmate' })
    await open(friend, 'HOST22')
    const guesser = await open(attacker)
    const wrong = await countAnswers(times(90, (i) => ask(`${i % 2 ? 'joinById' : 'reconnect'}/WR${i}`, attacker)))
    expect(wrong['too-many-codes']).toBeUndefined()
    const isCut = new Promise((resolve) => guesser?.on('close', resolve))
    for (let i = 0; i < 300; i++) guesser?.send(JSON.stringify({ type: 'OFFER', dst: `WRONG${i}`, payload: {} }))
    await isCut
    expect(await open(attacker)).toBeNull()
    expect((await ask(`joinById/${code}`, attacker)).answer).toBe('too-many-codes')
    expect((await ask(`joinById/${code}`, friend)).answer).toBe('in')
  })
})
