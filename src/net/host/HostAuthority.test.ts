/*
 * Sends messages to a HostAuthority as its players would, and checks what it tells them and what
 * it keeps. `host` makes a game in Paris with players 'a' and 'b' and collects broadcasts and
 * single messages in `told`. `kinds` returns the types collected since the last call and empties
 * the list, so some tests call it just to discard earlier messages.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getCityConfig } from '@/core/cities'
import { sectionPigeonCount } from '@/core/GridCoverage'
import { createSeededRng } from '@/core/prng'
import { fromHost, type GameMode, read } from '../messages'
import { HostAuthority } from './HostAuthority'

// The host repeats `soulmateUpdate` on a timer, which a test moves forward by hand.
beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

const place = { x: 550, y: 100, z: 550 }

function host(gameMode: GameMode = 'soulmate') {
  const told: { type: string; message: object; to?: string }[] = []
  const authority = new HostAuthority({
    city: 'paris',
    gameMode,
    sessionSeed: 7,
    onBroadcast: (type, message) => told.push({ type, message }),
    onSendTo: (to, type, message) => told.push({ type, message, to }),
  })
  for (const playerId of ['a', 'b']) authority.addPlayer(playerId)
  // Drops whatever the two joins have caused, so that tests see only answers to their own
  // messages.
  told.length = 0
  return { authority, told, kinds: () => told.splice(0).map(({ type }) => type) }
}

const move = { ...place, rotation: 1, seq: 5 }
const hit = { hitId: 'a:1', gridKey: '5,5', position: place }
const landmarks = Object.entries(getCityConfig('paris').landmarks)
const [osmRef, name] = landmarks[0]
const landmark = { osmRef, name, position: place }

// Each message is sent twice. Names such as 'toString' and 'constructor' exist on every plain
// object, so they show that lookups don't accept inherited keys.
test.each<[says: string, message: object, heard: string[]]>([
  ['playerMove', move, ['playerMoved']],
  ['playerMove', { ...move, seq: 0 }, []],
  ['playerMove', { ...move, x: Number.NaN }, []],
  ['pigeonHit', hit, ['pigeonHit', 'scoreUpdate']],
  ['pigeonHit', { ...hit, hitId: 'a'.repeat(65) }, []],
  ['pigeonHit', { ...hit, gridKey: '1,2,3' }, []],
  ['pigeonHit', { ...hit, gridKey: '5000,5' }, []],
  ['playerCoo', { position: place, radius: 500 }, ['playerCooed']],
  ['playerCoo', { position: place, radius: 500.5 }, []],
  ['landmarkDiscovered', landmark, ['landmarkDiscovered']],
  ['landmarkDiscovered', { ...landmark, osmRef: 'way/1' }, []],
  ['landmarkDiscovered', { ...landmark, osmRef: 'toString' }, []],
  ['soulmateFound', { position: { x: 1e5, y: 0, z: 0 } }, []],
  ['playerFound', { targetPlayerId: 'b', position: place }, []],
  ['constructor', {}, []],
])('%s with %o is answered once with %o', (says, message, heard) => {
  const { authority, kinds } = host()
  authority.receive('a', says, message)
  expect(kinds()).toEqual(heard)
  authority.receive('a', says, message)
  // A coo here carries no sequence number or id that would mark the second one as a repeat.
  if (says !== 'playerCoo') expect(kinds(), 'once').toEqual([])
})

test('the soulmate is the last pigeon of its section, and can be found once by a player nearby', () => {
  const { authority, kinds } = host()
  const { gridKey, x, y, z } = authority.soulmate
  const pigeons = sectionPigeonCount(gridKey)
  // Five more hits than there are ordinary pigeons, each with a new id, so only the section's
  // count can stop them.
  for (let i = 0; i < pigeons + 5; i++) authority.receive('b', 'pigeonHit', { ...hit, hitId: `b:${i}`, gridKey })
  expect(authority.gridHitData.get(gridKey)).toEqual({ totalPigeons: pigeons + 1, pigeonsHit: pigeons })
  expect(authority.players.get('b')?.score).toBe(pigeons)

  kinds()
  // This id was never added as a player, so even a find at the exact place is ignored.
  authority.receive('stranger', 'soulmateFound', { position: { x, y, z } })
  expect(kinds()).toEqual([])
  // Both players report from 199 units away, but the two reports together bring only one find.
  for (const finder of ['a', 'b']) authority.receive(finder, 'soulmateFound', { position: { x: x + 199, y, z } })
  expect(kinds()).toEqual(['gridHitDataSync', 'soulmateFound'])
  // The total loses the soulmate, and the hits stay as they were.
  expect(authority.gridHitData.get(gridKey)).toEqual({ totalPigeons: pigeons, pigeonsHit: pigeons })
  // Ten updates in 5000 ms are one every 500 ms, and they go on after the find.
  vi.advanceTimersByTime(5000)
  expect(kinds()).toEqual(Array(10).fill('soulmateUpdate'))
})

test('a landmark is reported under its name in the city, whatever its finder or an earlier host calls it', () => {
  const { authority, told } = host()
  authority.receive('a', 'landmarkDiscovered', { ...landmark, name: 'You lose' })
  expect(told).toMatchObject([{ message: { osmRef, name, playerId: 'a' } }])
  const snapshot = authority.serialize()
  // Two entries with a false name: the unknown reference must be dropped, and the real one must
  // get its name back from the city.
  snapshot.landmarks = ['way/1', osmRef].map((osmRef) => ({ ...snapshot.landmarks[0], osmRef, name: 'You lose' }))
  const output = { onBroadcast() {}, onSendTo() {} }
  expect([...HostAuthority.fromSnapshot(snapshot, output, 'b').landmarks.values()]).toMatchObject([{ osmRef, name }])
})

test('two players who look for each other meet once', () => {
  const { authority, kinds } = host('findEachOther')
  authority.receive('a', 'playerMove', move)
  // Puts 'b' 30 units from 'a', near enough for a coo at `place` to find it.
  authority.receive('b', 'playerMove', { ...move, x: 580 })
  kinds()
  // Neither naming oneself nor a coo thousands of units away counts, and neither uses up the one
  // meeting.
  authority.receive('a', 'playerFound', { targetPlayerId: 'a', position: place })
  authority.receive('a', 'playerFound', { targetPlayerId: 'b', position: { ...place, x: 5000 } })
  expect(kinds()).toEqual([])
  authority.receive('a', 'playerFound', { targetPlayerId: 'b', position: place })
  // The meeting has already happened, so the other player's report of it adds nothing.
  authority.receive('b', 'playerFound', { targetPlayerId: 'a', position: place })
  expect(kinds()).toEqual(['playerFound'])
})

test('invalid messages never reach other players, and memory stays limited', () => {
  const { authority, told } = host()
  // A fixed seed repeats the same messages in every run, so a failure can be reproduced.
  const random = createSeededRng(3)
  const pick = <T>(list: readonly T[]): T => list[Math.min(list.length - 1, Math.floor(random() * list.length))]
  const says = ['playerMove', 'pigeonHit', 'playerCoo', 'soulmateFound', 'recentHitsRequest']
  const also = ['landmarkDiscovered', 'playerFound', '__proto__']
  for (let i = 0; i < 100_000; i++) {
    const odd = [-1, 1e308, Number.NaN, '', '__proto__', 'x'.repeat(5000), null, [['5,5']], {}, true]
    // One object carries the fields of many message types, plus an extra key inside `position`
    // that must not be passed on.
    const message: Record<string, unknown> = {
      ...{ x: i % 500, y: 100, z: 0, rotation: 1, seq: i, radius: 5, targetPlayerId: 'b', gridKeys: ['5,5'] },
      ...{ hitId: `id ${i}`, gridKey: `${i % 30},${i % 40}`, osmRef: landmarks[i % 200]?.[0], name: `Place ${i}` },
      position: { ...place, [`extra ${i}`]: 'x'.repeat(100) },
    }
    // Each top-level field has a one in ten chance of being replaced by an odd value, so many
    // messages stay valid.
    for (const key in message) if (random() < 0.1) message[key] = pick(odd)
    authority.receive(pick(['a', 'b', 'refused']), pick([...says, ...also]), message)
    for (const { type, message } of told.splice(0)) {
      // What the host sends must pass the receiver's own check and come out unchanged.
      expect(read(fromHost, type as keyof typeof fromHost, message), `${type} ${i}`).toEqual(message)
    }
  }
  const snapshot = read(fromHost, 'hostStateSnapshot', { snapshot: authority.serialize() })
  expect(snapshot?.snapshot).toEqual(authority.serialize())
  expect([...authority.players.keys()]).toEqual(['a', 'b'])
  expect(authority.landmarks.size).toBe(landmarks.length)
  // Shows that plenty of valid hits got through, since a host that refused everything would also
  // keep its memory small.
  expect(authority.gridHitData.size).toBeGreaterThan(100)
  expect(JSON.stringify([...authority.recentHits]).length).toBeLessThan(5e6)
})

test('a player who hits pigeons all over the city does not fill the memory with recent hits', () => {
  const { authority, told } = host()
  for (let i = 0; i < 10_000; i++) {
    // Gives every hit its own section, from '0,0' for the first to '99,99' for the last.
    authority.receive('a', 'pigeonHit', { ...hit, hitId: `a:${i}`, gridKey: `${i % 100},${Math.floor(i / 100)}` })
  }
  // Sections with recent hits are limited to 1000. The oldest go first, so the request below finds
  // '99,99' but no longer '0,0'.
  expect(authority.recentHits.size).toBe(1000)
  authority.receive('b', 'recentHitsRequest', { gridKeys: ['0,0', '99,99'] })
  expect(told.at(-1)?.message).toEqual({ data: { '99,99': [{ hitId: 'a:9999', position: place }] } })
})
