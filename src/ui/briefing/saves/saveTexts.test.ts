/*
 * Pins the texts for a saved game, above all when old games lack a value or hold an impossible
 * one.
 */
import { expect, it } from 'vitest'
import { formatElapsed, formatScore, hasHalfClues } from './saveTexts'

it('writes times and scores, also of old games that lack them', () => {
  expect([undefined, -5, 0, 59.9, 750, 3600, 3725].map(formatElapsed)).toEqual([
    '--:--',
    '0:00',
    '0:00',
    '0:59',
    '12:30',
    '1:00:00',
    '1:02:05',
  ])
  // Taking the expected text from toLocaleString keeps the test independent of the machine's digit
  // grouping.
  expect([formatScore(), formatScore(12345)]).toEqual(['0', (12345).toLocaleString()])
})

it('marks games with half the clues, but not those without any', () => {
  const marks = [{ cluesEnabled: true, clueDensity: 0.5 }, { cluesEnabled: false, clueDensity: 0.5 }, {}, undefined]
  expect(marks.map(hasHalfClues)).toEqual([true, false, false, false])
})
