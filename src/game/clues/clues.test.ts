/*
 * Checks which clues ClueGenerator gives at which distance, direction and trend. Clues are drawn
 * at random, so the tests ask hundreds of times and recognise a kind by finding its text in the
 * real phrase lists. The generator keeps its distance history between calls, so that history is
 * reset before each test. Time moves only when a test advances the faked clock.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { windSystem } from '@/core/wind'
import { i18n } from '@/i18n/i18n'
import { randomCorner } from './bearingBias'
import { ClueGenerator, type ClueResult } from './ClueGenerator'
import { recordSoulmateDistance } from './soulmateDistance'

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['performance'] })
  ClueGenerator.resetDistanceHistory()
  windSystem.windAngle = 0 // the wind blows to the south
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/**
 * World coordinate of the middle of a section 100 units wide: section 50 gives 5050.
 */
const at = (section: number) => 100 * section + 50
/** Asks for a clue to a section, counted from a player in section 50, 50. */
const ask = (x: number, z: number, more = {}) =>
  ClueGenerator.getClue({ player: { x: at(50), z: at(50) }, section: { x: 50 + x, z: 50 + z }, ...more })

/** Key of the list of phrases that a clue comes from. */
function kindOf({ text }: ClueResult): string {
  // Searches depth first and returns the dotted path of the first list that holds the text, such
  // as directional.north.
  const find = (node: unknown, path: string): string | undefined => {
    if (Array.isArray(node)) return node.includes(text) ? path : undefined
    for (const [key, child] of Object.entries(node as object)) {
      const found = find(child, path ? `${path}.${key}` : key)
      if (found) return found
    }
  }
  // targetLabel is a single message, not a list. As a plain string it would send find into endless
  // recursion, because the only entry of a one-letter string is that letter again.
  const { targetLabel: _, ...lists } = i18n.global.tm('clues') as Record<string, unknown>
  return find(lists, '') ?? 'unknown'
}

/** Asks for many clues. Returns one of each kind, by kind. */
function hear(times: number, clue: () => ClueResult) {
  const heard = new Map<string, ClueResult>()
  for (let i = 0; i < times; i++) {
    const result = clue()
    heard.set(kindOf(result), result)
  }
  return heard
}

// Diagonals cover less than an eighth of the circle. 3 and 2 lie 33.7 degrees off east and count
// as southeast, but 4 and 2 lie 26.6 degrees off and are still east, although an even split would
// change at 22.5.
test.each([
  [2, 0, 'east'],
  [0, -5, 'north'],
  [3, 2, 'southeast'],
  [4, 2, 'east'],
  [-3, -3, 'northwest'],
  [-1, 9, 'south'],
])('%i to the east and %i to the south is %s', (dx, dz, direction) => {
  expect(ClueGenerator.getDirection(dx, dz)).toBe(direction)
})

test('the kinds of clues depend on the distance', () => {
  const church = { type: 'church', worldPosition: { x: at(51), z: at(50) } }
  // 400 draws make it very unlikely that a possible kind stays unheard. Sorting removes the random
  // order of arrival.
  const kinds = (x: number, z: number, more = {}) => [...hear(400, () => ask(x, z, more)).keys()].sort()
  expect(kinds(1, 0)).toEqual(['close'])
  expect(kinds(1, 0, { landmarks: [church] })).toEqual(['close', 'landmark.religious'])
  expect(kinds(0, -10)).toEqual(['directional.north', 'medium'])
  // Wind clues need a target downwind: they come here to the south, but not at the same distance
  // to the north.
  expect(kinds(0, 10)).toEqual(['directional.south', 'medium', 'wind'])
  expect(kinds(0, 20, { exactBearing: true })).toEqual(['directional.south', 'farGentle', 'wind'])
  expect(kinds(0, 20, { exactBearing: true, heading: { x: 0, z: 1 } })).toContain('farGentleOnTrack')
  expect(kinds(0, -40, { exactBearing: true })).toEqual(['directional.north', 'far'])
})

test('there are at most two wind clues in a row, and no other clue comes twice in a row', () => {
  let winds = 0
  let last: string | undefined
  for (let i = 0; i < 300; i++) {
    const clue = ask(0, 10)
    winds = kindOf(clue) === 'wind' ? winds + 1 : 0
    expect(winds).toBeLessThanOrEqual(2)
    // Wind clues may repeat their text, so only other kinds are compared, each with the clue
    // directly before it.
    if (winds === 0) expect(clue.text).not.toBe(last)
    last = clue.text
  }
})

test('clues say whether the player comes closer, and those count as useful', () => {
  // The section only has to be known. The distance comes from the soulmate's position: 2000 units
  // are 20 sections.
  const search = { cluesEnabled: true, soulmateGridSection: { x: 0, z: 0 }, player: { position: { x: 0, z: 0 } } }
  const fly = (...distances: number[]) => {
    ClueGenerator.resetDistanceHistory()
    for (const distance of distances) {
      recordSoulmateDistance(search as never, { x: 100 * distance, z: 0 })
      recordSoulmateDistance(search as never, { x: 9900, z: 0 }) // ignored: too soon after the last distance
      vi.advanceTimersByTime(2000)
    }
  }
  fly(20, 18, 16, 14, 12)
  expect(ClueGenerator.getDistanceTrend(12)).toBe('warmer')
  expect(hear(200, () => ask(0, -12)).get('warmer')?.useful).toBe(true)
  fly(10, 12, 14)
  expect(ClueGenerator.getDistanceTrend(14)).toBe('cooler')
  // The trend depends on the distance asked about, too: after 10, 12 and 14, a player at 11 is
  // neither warmer nor cooler.
  expect(ClueGenerator.getDistanceTrend(11)).toBe(null)
  vi.advanceTimersByTime(60_000)
  expect(ClueGenerator.getDistanceTrend(14)).toBe(null)
  search.cluesEnabled = false
  // The history is emptied first, so null here shows that nothing is recorded while clues are off.
  fly(10, 12, 14)
  expect(ClueGenerator.getDistanceTrend(14)).toBe(null)
})

test('directions are wrong from afar, in the same way for all pigeons of a neighbourhood', () => {
  expect(randomCorner(0, 0, 0, 0)).toBe(-1)
  expect(randomCorner(1, 2, 3, 4)).toBeCloseTo(0.74225, 5)
  const bias = (x: number, distance: number) =>
    (ClueGenerator.getBearingBias({ x, z: 700 }, { x: 9, z: 4 }, distance) * 180) / Math.PI
  const places = Array.from({ length: 200 }, (_, i) => 100 * i)
  const largest = (distance: number) => Math.max(...places.map((x) => Math.abs(bias(x, distance))))
  // The error is zero at a distance of 15, reaches 14 degrees at 25 and stays at no more than 28
  // from 35 on.
  expect([15, 25, 35, 99].map(largest)).toEqual([0, 14, 28, 28].map((degrees) => expect.closeTo(degrees)))
  // Places 10 units apart must get almost the same error, or neighbouring pigeons would contradict
  // each other.
  for (const x of places) expect(Math.abs(bias(x + 10, 99) - bias(x, 99))).toBeLessThan(2)
})
