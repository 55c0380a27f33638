import { afterEach, describe, expect, test, vi } from 'vitest'
import { SteamNetworkManager } from './SteamNetworkManager'
import { readLobbyId, steamLobbyIdToRoomCode } from './steamRoomCode'
import { openSteam } from './testSteam'

const LOBBY = 109775240917155840n // the lowest id with a short code

describe('the code of a lobby', () => {
  test.each([
    [LOBBY, 'AAAAAAA'],
    [LOBBY + 1n, 'AAAAAAB'],
    [LOBBY + 2n ** 32n - 1n, 'E5AW83D'],
    [12345n, 'AAAA-AAAA-AAP5H'],
    [2n ** 64n - 1n, '2QAH-FVNE-FXJGS'],
  ])('%i is %s, and back', (id, code) => {
    expect(steamLobbyIdToRoomCode(String(id))).toBe(code)
    expect(readLobbyId(` ${code.toLowerCase()} `)).toBe(String(id))
  })

  test.each([
    ['9999999', 'Invalid Steam room code'],
    ['AAAAAAAAAAAAA', 'Invalid Steam room code'],
    ['ABCDEFI', 'Invalid Steam room code'],
    ['ABCDEFGH', 'Enter a valid Steam room code'],
    ['  ', 'Enter a valid code'],
    ['0'.repeat(17), 'Invalid Steam lobby ID'],
  ])('"%s" is refused', (typed, complaint) => {
    expect(() => readLobbyId(typed)).toThrow(complaint)
  })

  test('a player may type the id of a lobby', () => expect(readLobbyId(`0${LOBBY}`)).toBe(String(LOBBY)))
})

const open: SteamNetworkManager[] = []
afterEach(() => {
  for (const session of open.splice(0)) session.dispose()
  vi.unstubAllGlobals()
})
const soon = (check: () => void) => vi.waitFor(check, { timeout: 10_000 })

test('the next owner of the lobby continues the game', async () => {
  const { signIn, sent } = openSteam()
  const add = (steamId: string) => {
    vi.stubGlobal('desktopShell', { steam: signIn(steamId) })
    const session = new SteamNetworkManager()
    open.push(session)
    return session
  }
  const host = add('7001')
  const code = await host.createLobby({ city: 'nyc', gameMode: 'soulmate' })
  expect(code).toBe('AAAAAAB')
  const others = [add('7003'), add('7002')]
  for (const other of others) await other.joinLobby('aaaa aab')
  await soon(() =>
    expect(others.map(({ city, remotePlayers }) => [city, remotePlayers.size])).toEqual([
      ['nyc', 2],
      ['nyc', 2],
    ]),
  )
  host.broadcastGameStart()
  const hit = (session: SteamNetworkManager, id: string) => session.sendPigeonHit(id, '5,5', { x: 550, y: 100, z: 550 })
  hit(others[1], 'c:1')
  others[0].sendPosition(1, 2, 3, 0)
  await soon(() => expect(others.map(({ scores }) => scores.get('7002'))).toEqual([1, 1]))
  host.dispose()
  await soon(() =>
    expect(others.map(({ isHost, hostSteamId }) => [isHost, hostSteamId])).toEqual([
      [true, '7003'],
      [false, '7003'],
    ]),
  )
  hit(others[1], 'c:1')
  hit(others[1], 'c:2')
  await soon(() => expect(others.map(({ scores }) => scores.get('7002'))).toEqual([2, 2]))
  others[1].sendPosition(7, 2, 3, 0)
  await soon(() => expect(others[0].remotePlayers.get('7002')?.x).toBe(7))
  expect(new Set(sent)).toContain('playerMove 0')
  expect(
    sent.filter((packet) => /^(playerMove|playerMoved|soulmateUpdate) 2|^(pigeonHit|join) 0/.test(packet)),
  ).toEqual([])
})
