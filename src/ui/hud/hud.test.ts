/*
 * Checks score texts, coo meter strength and colour, spark motion and streak shadows without
 * drawing anything.
 */
import { expect, test } from 'vitest'
import { comboDepth } from './comboDepth'
import { moveSparks, throwSparks } from './cooSparks'
import { cooStrength, cooStrengthColor } from './cooStrength'
import { formatScore } from './scoreText'

// 100.25 is an exact tie and rounds up, but 100.05 is stored just below its tie.
test.each([
  [99_999, (99_999).toLocaleString()],
  [100_000, '100.0k'],
  [100_050, '100.0k'],
  [100_250, '100.3k'],
  [1_234_567, '1234.6k'],
])('a score of %d reads %s', (score, text) => expect(formatScore(score)).toBe(text))

// At 0.91 the colour is halfway, so 150 and 175 give 162.5, rounded to 163.
test.each([
  [1, 0, 'rgb(198, 150, 44)'],
  [2.64, 0.82, 'rgb(198, 150, 44)'],
  [2.82, 0.91, 'rgb(159, 163, 85)'],
  [3, 1, 'rgb(120, 175, 125)'],
  [9, 1, 'rgb(120, 175, 125)'],
])('a coo of radius %d fills the meter to %d in %s', (radius, strength, color) => {
  expect(cooStrength(radius)).toBeCloseTo(strength)
  expect(cooStrengthColor(strength)).toBe(color)
})

test('sparks fly in their direction, and are gone after 1.2 seconds', () => {
  const sparks = throwSparks(100, 7, 'gold', true)
  expect(sparks.length).toBeGreaterThanOrEqual(4)
  for (let frame = 0; frame < 20; frame++) moveSparks(sparks)
  // Even the slowest spark, starting at most 2 px right of 100, has flown 4 px by now.
  expect(sparks.every(({ x }) => x < 100)).toBe(true)
  // 76 frames of 0.016 s make 1.216 s.
  for (let frame = 0; frame < 56; frame++) moveSparks(sparks)
  expect(sparks).toEqual([])
})

test.each([
  [10, '1px 1px 0 rgb(26, 26, 26)', '5px 5px 0 rgb(14, 14, 14)'],
  [55, '1px 1px 0 rgb(220, 190, 20)', '5px 5px 0 rgb(114, 99, 10)'],
  [150, '1px 1px 0 rgb(34, 197, 54)', '5px 5px 0 rgb(18, 102, 28)'],
])('the number of a streak of %d has shadows from %s to %s', (count, first, last) => {
  // Splits only before an offset, so the commas inside rgb() stay.
  const steps = comboDepth(count).split(/, (?=\d+px)/)
  expect([steps[0], steps[4]]).toEqual([first, last])
})
