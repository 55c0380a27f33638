/*
 * Checks when `isFeatherDue` offers a feather, with a clock set by hand and a fixed random number.
 * Each search keeps one `offers` object through its calls, so the times must be asked in ascending
 * order.
 */
import { expect, test, vi } from 'vitest'
import { isFeatherDue, noOffers, type Seeker } from './offerFeather'

const MINUTE = 60_000

function search(more: Partial<Seeker> = {}, found = 3) {
  const offers = noOffers()
  const store = {
    clueDensity: 1,
    soulmateGridSection: { x: 1, z: 2 },
    gridHitData: new Map([['1,2', { totalPigeons: 14, pigeonsHit: found }]]),
  } as unknown as Seeker['store']
  const at = (minutes: number, playMinutes = minutes) =>
    isFeatherDue(offers, {
      now: 1000 + minutes * MINUTE,
      playSeconds: playMinutes * 60,
      distance: 2,
      store,
      isGettingWarmer: () => false,
      ...more,
    })
  // The first check only records the start and returns false, so the minutes count from here.
  at(0)
  return at
}

test.each([
  ['after ten minutes, by luck', {}, 3, 0.09, [9.9, 10, 10.6, 21.9, 22], [false, true, false, false, true]],
  ['not without luck', {}, 3, 0.11, [10, 11], [false, false]],
  ['not while one is getting warmer', { isGettingWarmer: () => true }, 3, 0, [10, 11], [false, false]],
  ['when only the soulmate is left nearby', {}, 13, 1, [9.9, 10, 13.9, 14], [false, true, false, true]],
  ['not so soon from further away', { distance: 2.01 }, 13, 1, [10, 14], [false, false]],
] as const)('a feather comes %s', (_, more, found, luck, minutes, due) => {
  vi.spyOn(Math, 'random').mockReturnValue(luck)
  const at = search(more, found)
  expect(minutes.map((time) => at(time))).toEqual(due)
})

test('time in a pause does not count towards the next feather', () => {
  vi.spyOn(Math, 'random').mockReturnValue(0)
  expect(search()(60, 9)).toBe(false)
})
