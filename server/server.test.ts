import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { matchMaker } from '@colyseus/core'
import { WebSocketClient } from '@colyseus/ws-transport'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { getCityConfig } from '@/core/cities'
import { sectionPigeonCount } from '@/core/GridCoverage'
import { HostAuthority } from '@/net/host/HostAuthority'
import { MultiplayerConfig } from '@/net/MultiplayerConfig'
import { RoomServerNetworkManager } from '@/net/room/RoomServerNetworkManager'
import { serve } from './serve'

let server: Awaited<ReturnType<typeof serve>>
beforeAll(async () => {
  server = await serve({ port: 0 })
})
afterAll(() => server.close())

const open: RoomServerNetworkManager[] = []
afterEach(() => {
  for (const session of open.splice(0)) session.dispose()
})
const add = (port = server.port) => {
  const session = new RoomServerNetworkManager(`ws://127.0.0.1:${port}`)
  open.push(session)
  return session
}
const soon = (check: () => void) => vi.waitFor(check, { timeout: 15_000, interval: 20 })
const health = async () => (await fetch(`http://127.0.0.1:${server.port}/health`)).json()
const position = { x: 550, y: 100, z: 550 }

test('players in a room play the same game until its creator leaves', async () => {
  const creator = add()
  const code = await creator.createLobby({ city: 'paris', gameMode: 'soulmate' })
  expect(code).toMatch(/^[A-Z2-9]{5}$/)
  const other = add()
  const told: string[] = []
  other.onGameStart = () => told.push('start')
  other.onDisconnected = (reason) => told.push(reason)
  await other.joinLobby(code)
  expect(await other.waitForCity()).toBe('paris')
  await soon(() => expect([creator.remotePlayers.size, other.remotePlayers.size]).toEqual([1, 1]))
  other.broadcastGameStart() // only the creator can start the game
  creator.broadcastGameStart()
  await soon(() => expect(told).toEqual(['start']))

  creator.sendPosition(12.5, 100, 3, 1, true, -20)
  await soon(() => {
    const [pose] = other.remotePlayers.values()
    expect(pose).toMatchObject({ x: 12.5, y: 100, z: 3, rotation: 1, landed: true, alt: -20, seq: 1 })
  })
  other.sendPigeonHit('b:1', '5,5', position)
  await soon(() => expect([...creator.scores]).toEqual([[other.playerId, 1]]))
  expect([...other.scores]).toEqual([[other.playerId, 1]])
  expect(creator.gridHitData.get('5,5')).toEqual({ totalPigeons: sectionPigeonCount('5,5'), pigeonsHit: 1 })
  await soon(() => expect(other.soulmate?.seq).toBeGreaterThan(3))

  await expect(add().joinLobby(code)).rejects.toThrow('it has begun')
  await expect(add().joinLobby('WRONG')).rejects.toThrow('Room not found')
  expect(await health()).toEqual({ rooms: 1, players: 2 })
  creator.dispose()
  await soon(() => expect(told).toEqual(['start', 'host-disconnected']))
  await soon(async () => expect(await health()).toEqual({ rooms: 0, players: 0 }))
})

test.each(['creator', 'guest'])('a game also starts for a %s who is disconnected at that moment', async (whose) => {
  const creator = add()
  const guest = add()
  const code = await creator.createLobby({ city: 'paris', gameMode: 'soulmate' })
  const told: string[] = []
  guest.onGameStart = () => told.push('start')
  await guest.joinLobby(code)
  await soon(() => expect([creator.remotePlayers.size, guest.remotePlayers.size]).toEqual([1, 1]))
  const cut = whose === 'creator' ? creator : guest
  const { clients } = matchMaker.getLocalRoomById(code)
  const connection = clients.getById(cut.playerId ?? '')?.ref as WebSocket | undefined
  connection?.terminate()
  await soon(() => expect(cut.isConnected).toBe(false))
  creator.broadcastGameStart()
  await soon(() => expect([told, creator.isConnected, guest.isConnected]).toEqual([['start'], true, true]))
})

test('a player who reconnects learns what the others have found meanwhile', async () => {
  const [creator, other] = [add(), add()]
  const code = await creator.createLobby({ city: 'paris', gameMode: 'soulmate' })
  await other.joinLobby(code)
  const [osmRef, name] = Object.entries(getCityConfig('paris').landmarks)[0]
  const isBack = new Promise<void>((resolve) => {
    other.onHostMigrated = resolve
  })
  other.onHostMigrating = () => {
    creator.sendPigeonHit('a:1', '5,5', position)
    creator.sendLandmarkDiscovered(osmRef, 'You lose', position)
  }
  const connection = matchMaker.getLocalRoomById(code).clients.find(({ sessionId }) => sessionId === other.playerId)
  connection?.leave(1011)
  await isBack
  await soon(() => expect(other.gridHitData.get('5,5')?.pigeonsHit).toBe(1))
  expect(other.landmarks.get(osmRef)?.name).toBe(name)
})

test('the news of a long game arrives in pieces, so that a slow line shows signs of life in between', async () => {
  const { addPlayer } = HostAuthority.prototype
  const long = vi.spyOn(HostAuthority.prototype, 'addPlayer').mockImplementation(function (this: HostAuthority, id) {
    for (let i = 0; i < 5000; i++) this.gridHitData.set(`${i},0`, { totalPigeons: 9, pigeonsHit: 9 })
    return addPlayer.call(this, id)
  })
  const sent = vi.spyOn(WebSocketClient.prototype, 'raw')
  const player = add()
  await player.createLobby({ city: 'paris', gameMode: 'soulmate' })
  await soon(() => expect(player.gridHitData.size).toBe(5000))
  const sizes = sent.mock.calls.map(([message]) => message.length)
  expect(Math.max(...sizes)).toBeLessThan(32_000)
  long.mockRestore()
  sent.mockRestore()
})

test('a state that still waits for a slow line is not changed by the next one', async () => {
  const creator = add()
  const sent: [now: Buffer, then: Buffer][] = []
  const { send } = WebSocket.prototype
  const spy = vi.spyOn(WebSocket.prototype, 'send').mockImplementation(function (this: WebSocket, data, ...rest) {
    if (Buffer.isBuffer(data)) sent.push([data, Buffer.from(data)])
    return (send as (...all: unknown[]) => void).call(this, data, ...rest)
  })
  await creator.createLobby({ city: 'paris', gameMode: 'soulmate' })
  await soon(() => expect(creator.soulmate?.seq).toBeGreaterThan(3))
  spy.mockRestore()
  expect(sent.length).toBeGreaterThan(3)
  for (const [now, then] of sent) expect(now).toEqual(then)
})

test('a room holds eight players', async () => {
  const creator = add()
  const code = await creator.createLobby({ city: 'tokyo', gameMode: 'findEachOther' })
  for (let player = 1; player < MultiplayerConfig.MAX_PLAYERS; player++) await add().joinLobby(code)
  await expect(add().joinLobby(code)).rejects.toThrow('it is full')
  await soon(() => expect(creator.remotePlayers.size).toBe(7))
})

test('players learn that the server ends, also when it gets the signal of Ctrl+C again through npm', async () => {
  const env = { ...process.env, PORT: '0' }
  const child = spawn(process.execPath, ['scripts/run.mjs', 'server/main.ts'], { env })
  const [line] = await once(child.stdout, 'data')
  const player = add(Number(/\d+/.exec(String(line))))
  await player.createLobby({ city: 'paris', gameMode: 'soulmate' })
  const told: string[] = []
  player.onDisconnected = (reason) => told.push(reason)
  player.onHostMigrating = () => told.push('reconnecting')
  const end = once(child, 'exit')
  for (let i = 0; i < 5; i++) {
    child.kill('SIGINT')
    await new Promise((resolve) => setTimeout(resolve, 2))
  }
  expect(await end).toEqual([0, null])
  await soon(() => expect(told).toEqual(['error']))
})
