import { get, type IncomingMessage } from 'node:http'
import { matchMaker } from '@colyseus/core'
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { HostAuthority } from '@/net/host/HostAuthority'
import { AddressLimits } from './AddressLimits'
import type { FlightRoom } from './FlightRoom'
import { serve } from './serve'

test.each([
  { proxies: 0, socket: '::ffff:192.168.1.7', counts: null },
  { proxies: 0, socket: '127.0.0.1', forwarded: '203.0.113.5', counts: null },
  { proxies: 0, socket: '203.0.113.5', forwarded: '198.51.100.1', counts: '203.0.113.5' },
  { proxies: 1, socket: '127.0.0.1', forwarded: '198.51.100.1, 203.0.113.5', counts: '203.0.113.5' },
  { proxies: 2, socket: '10.0.0.1', forwarded: '198.51.100.1, 203.0.113.5, 10.0.0.2', counts: '203.0.113.5' },
  { proxies: 0, socket: '2001:db8:1:2:3:4:5:6', counts: '32.1.13.184.0.1.0' },
])('$socket for $forwarded behind $proxies proxies counts as $counts', ({ proxies, socket, forwarded, counts }) => {
  const request = { socket: { remoteAddress: socket }, headers: { 'x-forwarded-for': forwarded } }
  expect(new AddressLimits(proxies).addressOf(request as unknown as IncomingMessage)).toBe(counts)
})

/** The signal with which PeerJS asks another browser for a connection. */
const offer = (dst: string, sdp = '') => ({
  type: 'OFFER',
  dst,
  payload: {
    type: 'data',
    connectionId: 'dc_1',
    label: 'dc_1',
    reliable: true,
    serialization: 'raw',
    sdp: { type: 'offer', sdp },
  },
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

  /** Opens the socket of a phone that has a seat. Resolves with null if the room refuses it. */
  async function join({ code, seat }: { code: string; seat: string }) {
    const socket = new WebSocket(`ws://127.0.0.1:${server.port}/x/${code}?sessionId=${seat}`)
    sockets.push(socket)
    const [kind] = await new Promise<Buffer>((resolve) => socket.once('message', resolve))
    if (kind !== 10) return null
    socket.send(Buffer.of(10))
    return socket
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
      `/${code}?sessionId=constructor`,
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
    expect((await ask('create/game', friend, { city: 'atlantis' })).answer).toBe('There is no such game.')
    expect((await ask('reconnect/X', friend, { reconnectionToken: { toString: 0 } })).answer).toBe(
      'There is no such seat.',
    )
    expect(await open(friend, 'x'.repeat(65))).toBeNull() // would be added to each of its signals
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
      browser('{"type":"EXPIRE","dst":"HOST22"}'), // only the server says this
      browser('{"type":"OFFER","dst":"HOST22","payload":{"type":"data"}}'),
      browser(JSON.stringify(offer('HOST22', 'x'.repeat(8192)))),
      await phone(17, 0xa1, 0x41, 0x7b), // the content ends too early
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

  test('cannot get a host on a slow line cut off with the help of others, to take its name', async () => {
    const host = await open(friend, 'SLOW22')
    host?.pause()
    const message = JSON.stringify(offer('SLOW22', 'x'.repeat(7000)))
    const strangers = await Promise.all(times(100, (i) => open(`192.0.2.${i}`)))
    for (const stranger of strangers) times(20, () => stranger?.send(message)) // who sends more is cut off himself
    await new Promise((resolve) => setTimeout(resolve, 2500)) // the server looks once a second
    const isCut = new Promise((resolve) => host?.on('close', resolve))
    host?.resume()
    expect(await Promise.race([isCut, new Promise((resolve) => setTimeout(resolve, 500, 'connected'))])).toBe(
      'connected',
    )
  })

  test('reaches a host that connects again a moment later', async () => {
    const guest = await open(friend, 'GUEST2')
    const { payload } = offer('')
    const candidate = { type: 'CANDIDATE', dst: 'BACK22', payload: { ...payload, candidate: { candidate: 'x' } } }
    for (const signal of [offer('BACK22'), candidate]) guest?.send(JSON.stringify(signal))
    await new Promise((resolve) => setTimeout(resolve, 400))
    const types: string[] = []
    void open(friend, 'BACK22')
    sockets.at(-1)?.on('message', (data) => types.push(JSON.parse(String(data)).type))
    await expect.poll(() => types).toEqual(['OPEN', 'OFFER', 'CANDIDATE'])
  })

  test('is cut off when it does not confirm that it has joined a room', async () => {
    const { code, seat } = await ask('create/game', friend, { city: 'paris', gameMode: 'soulmate' })
    const socket = new WebSocket(`ws://127.0.0.1:${server.port}/x/${code}?sessionId=${seat}`)
    await new Promise((resolve) => socket.once('message', resolve))
    const isCut = new Promise((resolve) => socket.on('close', resolve))
    const room = matchMaker.getLocalRoomById(code)
    times(100, () => room.broadcast('playerCooed', { playerId: 'x'.repeat(50_000) }))
    await isCut
  })

  test('learns nothing about errors of the server, which are logged', async () => {
    const broken = vi.spyOn(matchMaker.driver, 'findOne').mockImplementation(() => {
      throw new Error('secret')
    })
    const request = { method: 'POST', body: '{}' }
    const answer = await fetch(`http://127.0.0.1:${server.port}/matchmake/joinById/X`, request)
    expect([answer.status, await answer.text()]).toEqual([500, ''])
    expect(log).toHaveBeenCalledExactlyOnceWith(new Error('secret'))
    log.mockClear()
    broken.mockRestore()
  })

  test('loses only its own connection when an error occurs while its message is handled', async () => {
    const broken = vi.spyOn(HostAuthority.prototype, 'receive').mockImplementation((_, type) => {
      if (type === 'playerCoo') throw new Error('broken')
    })
    const { code, seat } = await ask('create/game', friend, { city: 'paris', gameMode: 'soulmate' })
    const socket = new WebSocket(`ws://127.0.0.1:${server.port}/x/${code}?sessionId=${seat}`)
    await new Promise((resolve) => socket.once('message', resolve))
    const isCut = new Promise((resolve) => socket.on('close', resolve))
    socket.send(Buffer.of(10))
    socket.send(Buffer.of(17, 0xa3, ...Buffer.from('new{}'))) // a newer app may know more messages
    socket.send(Buffer.of(17, 0xa9, ...Buffer.from('playerCoo{}')))
    await isCut
    expect(log).toHaveBeenCalledExactlyOnceWith(new Error('broken'))
    log.mockClear()
    broken.mockRestore()
    expect((await ask(`joinById/${code}`, friend)).answer).toBe('in')
  })

  test('may have thirty rooms at a time', async () => {
    const game = { city: 'paris', gameMode: 'soulmate' }
    const open = () => ask('create/game', attacker, game)
    const room = await open()
    expect(await countAnswers(times(79, open))).toEqual({ in: 29, 'server-full': 50 })
    const later = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 3_600_000)
    expect((await open()).answer).toBe('server-full')
    later.mockRestore()
    expect((await ask('create/game', friend, game)).answer).toBe('in')
    const creator = await join(room)
    creator?.send(Buffer.of(12)) // leaves, which ends the room
    await expect.poll(async () => (await open()).answer).toBe('in')
  })

  test('cannot fill a room by reserving seats, nor keep it when its creator has left', async () => {
    const room = await ask('create/game', friend, { city: 'paris', gameMode: 'soulmate' })
    const creator = await join(room)
    await Promise.all(times(50, () => ask(`joinById/${room.code}`, attacker)))
    expect(await join(await ask(`joinById/${room.code}`, friend))).not.toBeNull()
    creator?.send(Buffer.of(12))
    await expect.poll(() => matchMaker.getLocalRoomById(room.code)).toBeUndefined()
  })

  test('cannot bring more than eight players into a room by saying that they leave', async () => {
    const room = await ask('create/game', friend, { city: 'paris', gameMode: 'soulmate' })
    const players = [await join(room)]
    while (players.length < 9) {
      players.push(await join(await ask(`joinById/${room.code}`, attacker)))
      players.at(-1)?.send(Buffer.of(17, 0xa5, ...Buffer.from('leave{}')))
    }
    expect(players.map((player) => player !== null)).toEqual([...Array(8).fill(true), false])
  })

  test('is served more slowly when its messages would keep the server busy, but loses none', async () => {
    const handled: string[] = []
    let busy = 0
    const costly = vi.spyOn(HostAuthority.prototype, 'receive').mockImplementation((_, type) => {
      const start = performance.now()
      while (performance.now() - start < 10);
      busy += performance.now() - start
      handled.push(type)
    })
    const room = await ask('create/game', friend, { city: 'paris', gameMode: 'soulmate' })
    const [talker, other] = [await join(room), await join(await ask(`joinById/${room.code}`, friend))]
    const say = (socket: WebSocket | null, type: string) =>
      socket?.send(Buffer.from([17, 0xa0 + type.length, ...Buffer.from(`${type}{}`)]))
    const start = performance.now()
    const types = times(80, (i) => `${i}`)
    for (const type of types) say(talker, type)
    talker?.close()
    say(other, 'other')
    await expect.poll(() => handled.length, { timeout: 20_000 }).toBe(81)
    expect(performance.now() - start).toBeGreaterThan(1.2 * busy)
    expect(handled.indexOf('other')).toBeLessThan(40) // sockets of the same address take turns
    expect(handled.filter((type) => type !== 'other')).toEqual(types)
    costly.mockRestore()
  })

  test('is not cut off when a stuck line works again and delivers all at once', async () => {
    const { code, seat } = await ask('create/game', friend, { city: 'paris', gameMode: 'soulmate' })
    const socket = await join({ code, seat })
    const hit = { position: { x: 550, y: 100, z: 550 } }
    times(1000, (i) => {
      const text = JSON.stringify({ ...hit, hitId: `a:${i}`, gridKey: `${5 + (i % 40)},${5 + Math.floor(i / 40)}` })
      socket?.send(Buffer.from([17, 0xa9, ...Buffer.from(`pigeonHit${text}`)]))
    })
    const state = () => (matchMaker.getLocalRoomById(code) as FlightRoom).state.players.get(seat)?.score
    await expect.poll(state, { timeout: 20_000 }).toBe(1000)
  })

  test('may try two hundred codes a minute, of phones and browsers together', async () => {
    const { code } = await ask('create/game', friend, { city: 'paris', gameMode: 'soulmate' })
    await open(friend, 'HOST22')
    const guessers = await Promise.all(times(60, () => open(attacker)))
    const wrong = await countAnswers(times(90, (i) => ask(`${i % 2 ? 'joinById' : 'reconnect'}/WR${i}`, attacker)))
    expect(wrong['too-many-codes']).toBeUndefined()
    const isCut = Promise.race(guessers.map((guesser) => new Promise((resolve) => guesser?.on('close', resolve))))
    times(300, (i) => guessers[i % 60]?.send(JSON.stringify(offer(`WRONG${i}`))))
    await isCut
    expect(await open(attacker)).toBeNull()
    expect((await ask(`joinById/${code}`, attacker)).answer).toBe('too-many-codes')
    expect((await ask(`joinById/${code}`, friend)).answer).toBe('in')
  })
})
