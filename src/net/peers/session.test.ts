import { afterEach, expect, test, vi } from 'vitest'
import { sectionPigeonCount } from '@/core/GridCoverage'
import { MultiplayerConfig } from '../MultiplayerConfig'
import type { NetworkManager } from '../NetworkManager'
import { TabNetworkManager } from './TabNetworkManager'

const open: NetworkManager[] = []
afterEach(() => {
  for (const session of open.splice(0)) session.dispose()
})

/** Records the session's callbacks as lines of text. */
function listen(session: NetworkManager) {
  const told: string[] = []
  const nameOf = (playerId: string) => session.getDisplayName(playerId)
  session.onPlayerJoined = ({ playerId }) => told.push(`${nameOf(playerId)} joined`)
  session.onPlayerLeft = ({ playerId }) => told.push(`${nameOf(playerId)} left`)
  session.onPlayerMoved = ({ playerId, x }) => told.push(`${nameOf(playerId)} at ${x}`)
  session.onScoreUpdate = ({ playerId, score }) => told.push(`${nameOf(playerId)} has ${score}`)
  session.onPigeonHit = ({ gridKey, pigeonsHit }) => told.push(`${gridKey}: ${pigeonsHit}`)
  session.onDisconnected = (reason) => told.push(`ended: ${reason}`)
  session.onHostMigrated = () => told.push('goes on')
  return told
}

const add = (Line = TabNetworkManager) => {
  const session = new Line()
  open.push(session)
  return session
}

const soon = (check: () => void) => vi.waitFor(check, { timeout: 15_000, interval: 20 })

async function startGame(players: number, GuestLine = TabNetworkManager) {
  const host = add()
  const code = await host.createLobby({ city: 'paris', gameMode: 'soulmate' })
  const others = Array.from({ length: players - 1 }, () => add(GuestLine))
  for (const other of others) {
    await other.joinLobby(code)
    expect(await other.waitForCity()).toBe('paris')
  }
  const all = [host, ...others]
  await soon(() => expect(all.map(({ remotePlayers }) => remotePlayers.size)).toEqual(all.map(() => players - 1)))
  host.broadcastGameStart()
  await soon(() => expect(others.every(({ _frozenNames }) => _frozenNames.size === players)).toBe(true))
  return { code, all, told: all.map(listen) }
}

test('all players see the same game', async () => {
  const { code, all, told } = await startGame(3)
  const [host, second, third] = all
  second.sendPosition(12.345, 100, 0, 0)
  await soon(() =>
    expect([told[0], told[2]].every((lines) => lines.some((line) => line.endsWith('at 12.35')))).toBe(true),
  )
  expect(told[1]).toEqual([])

  const position = { x: 550, y: 100, z: 550 }
  third.sendPigeonHit('a:1', '5,5', position)
  third.sendPigeonHit('a:1', '5,5', position)
  host.sendPigeonHit('h:1', '5,5', position)
  await soon(() => expect(all.map(({ scores }) => scores.size)).toEqual([2, 2, 2]))
  for (const { gridHitData, scores } of all) {
    expect(gridHitData.get('5,5')).toEqual({ totalPigeons: sectionPigeonCount('5,5'), pigeonsHit: 2 })
    expect([...scores.values()]).toEqual([1, 1])
  }
  expect(new Set(all.map((session) => session.getDisplayName(third.playerId))).size).toBe(2) // "You", and one name

  const late = add()
  const toldLate = listen(late)
  await late.joinLobby(code)
  await soon(() => expect(toldLate).toEqual(['ended: game-in-progress']))
  late.sendPigeonHit('late:1', '5,5', position)
  expect(host.gridHitData.get('5,5')?.pigeonsHit).toBe(2)
})

test('when a host leaves, another player takes over, also from the second host', async () => {
  const { code, all, told } = await startGame(3)
  const position = { x: 550, y: 100, z: 550 }
  all[1].sendPigeonHit('b:1', '5,5', position)
  await soon(() => expect(all[2].scores.get(all[1].playerId ?? '')).toBe(1))
  all[0].dispose()
  const [left, right] = all.slice(1)
  await soon(() => expect(told.slice(1).every((lines) => lines.includes('goes on'))).toBe(true))
  expect([left.isHost, right.isHost].filter(Boolean)).toHaveLength(1)
  expect([left.roomId, right.roomId]).toEqual([`${code}-M1`, `${code}-M1`])
  left.sendPigeonHit('b:1', '5,5', position) // counted under the first host
  left.sendPigeonHit('b:2', '5,5', position)
  await soon(() => expect([left, right].map(({ scores }) => scores.get(left.playerId ?? ''))).toEqual([2, 2]))
  expect(right.gridHitData.get('5,5')?.pigeonsHit).toBe(2)
  right.sendPosition(7, 100, 0, 0)
  await soon(() => expect(told[1].at(-1)).toMatch(/at 7$/))

  const [host, last] = left.isHost ? [left, right] : [right, left]
  host.dispose()
  await soon(() => expect([last.isHost, last.isConnected, last.roomId]).toEqual([true, true, `${code}-M2`]))
  expect(last.scores.get(left.playerId ?? '')).toBe(last === left ? 2 : undefined)
})

/** Needs six seconds to connect again during a game. */
class SlowLine extends TabNetworkManager {
  protected override async joinTransportLobby(code: string): Promise<string> {
    if (this._gameStarted) await new Promise((resolve) => setTimeout(resolve, 6000))
    return super.joinTransportLobby(code)
  }

  lose() {
    return this.migrateHost({ mayBeThere: true })
  }
}

test('a player on a slow line finds back to the others', async () => {
  const { code, all } = await startGame(2, SlowLine)
  await (all[1] as SlowLine).lose()
  expect([all[1].roomId, all[1].isHost, all[1].remotePlayers.size]).toEqual([code, false, 1])
}, 20_000)

test('a room holds eight players, and refused players change nothing', async () => {
  const host = add()
  const code = await host.createLobby({ city: 'paris', gameMode: 'soulmate' })
  for (let player = 1; player < MultiplayerConfig.MAX_PLAYERS; player++) await add().joinLobby(code)
  const ninth = add()
  const told = listen(ninth)
  await ninth.joinLobby(code)
  ninth.sendPigeonHit('i:1', '5,5', { x: 550, y: 100, z: 550 })
  await soon(() => expect(told).toEqual(['ended: lobby-full']))
  expect([host.remotePlayers.size, host.gridHitData.size]).toEqual([7, 0])
})

test('who says that it leaves hears nothing more', async () => {
  const { all, told } = await startGame(3)
  const stranger = all[2] as unknown as { report(type: string, message: object): void }
  stranger.report('leave', {})
  await soon(() => expect(all[0].remotePlayers.size).toBe(1))
  told[2].length = 0
  all[0].sendPosition(5, 100, 0, 0)
  await soon(() => expect(told[1].at(-1)).toMatch(/at 5$/))
  expect(told[2]).toEqual([])
})

test('joining fails without a room, and a lobby ends when its host leaves', async () => {
  await expect(add().joinLobby('NOBODY')).rejects.toThrow('Room not found')
  const host = add()
  const guest = add()
  const told = listen(guest)
  await guest.joinLobby(await host.createLobby({ city: 'tokyo', gameMode: 'findEachOther' }))
  expect(await guest.waitForCity()).toBe('tokyo')
  host.dispose()
  await soon(() => expect(told).toContain('ended: host-disconnected'))
})
