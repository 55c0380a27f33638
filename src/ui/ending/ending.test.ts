/*
 * Checks the ending's texts, layout and route as plain functions, with numbers in place of a
 * rendered page. The layout tests rebuild the edges of photo and statistics from the returned
 * scales and offsets. The text tests share one global locale.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { i18n, LANGUAGE_OPTIONS, setLocale } from '@/i18n/i18n'
import { layoutEnding, type Measured } from './endingLayout'
import { timeSentence, victoryTitle } from './endingTexts'
import { traceRoute } from './routeTrace'

vi.mock('@/i18n/cjkFonts') // loads fonts into a document, which Node lacks

// The language test leaves its last locale behind, while the other text tests expect English.
afterEach(() => {
  i18n.global.locale.value = 'en'
})

// Only zero hours are dropped: the first row loses them and the comma before "and", while zero
// minutes and seconds stay.
test.each([
  [0, 5, 3, 1234, 'After 5 minutes and 3 seconds,\nencountering 1,234 pigeons along the way,'],
  [1, 0, 1, 1, 'After 1 hour, 0 minutes, and 1 second,\nencountering 1 pigeon along the way,'],
  [10, 0, 0, 0, 'After 10 hours, 0 minutes, and 0 seconds,\nencountering 0 pigeons along the way,'],
])('%i h %i min %i s with %i pigeons are told in words', (hours, minutes, seconds, pigeons, lines) => {
  expect(timeSentence({ hours, minutes, seconds }, pigeons)).toBe(`${lines}\nyou found who you were looking for.`)
})

test.each(LANGUAGE_OPTIONS)('in $label a short flight is told without hours', async ({ value }) => {
  await setLocale(value)
  // Numbers are compared in order of appearance. A count of 40 has no thousands separator that
  // would split it in two.
  const numbers = (sentence: string) => sentence.match(/\d+/g)
  expect(numbers(timeSentence({ hours: 2, minutes: 20, seconds: 30 }, 40))).toEqual(['2', '20', '30', '40'])
  const short = timeSentence({ hours: 0, minutes: 20, seconds: 30 }, 40)
  expect(numbers(short)).toEqual(['20', '30', '40'])
  expect(short).not.toMatch(/[{}|]|, (and|e|и) /)
})

test('the title says who found whom', () => {
  const result = { finderName: 'Ann', foundName: 'Bob', isFinderLocalPlayer: false, isFoundLocalPlayer: false }
  expect(victoryTitle(null)).toBe('Congratulations')
  expect(victoryTitle(result)).toBe('Ann found Bob!')
  expect(victoryTitle({ ...result, isFinderLocalPlayer: true })).toBe('You found Bob!')
  expect(victoryTitle({ ...result, isFoundLocalPlayer: true })).toBe('Ann found you!')
})

test('the route is one path with gaps, and a very short flight has none', () => {
  const path = [
    [100, 0],
    [100, 25],
    [125.04, 25],
    [300, 25],
    [300, 50],
  ].map(([x, z]) => ({ x, z }))
  // At 25 metres a cell, lines span at most 62.5 metres, so the jump of 174.96 starts a new "M".
  // The margin is 8% of the 200 metres, thus 16.
  expect(traceRoute(path, 25)).toEqual({
    d: 'M0,0L0,25L25,25M200,25L200,50',
    viewBox: '-16 -16 232 82',
    start: { x: 0, y: 0 },
    end: { x: 200, y: 50 },
    markerR: 5.6,
  })
  // These points extend 25.04 metres, less than the two cells required.
  expect(traceRoute(path.slice(0, 3), 25)).toBe(null)
  expect(traceRoute([], 25)).toBe(null)
  // Both lengths keep every third point. Index 3000 falls on that step, but 3001 doesn't and is
  // added as the end, hence one more.
  for (const [count, kept] of [
    [3001, 1001],
    [3002, 1002],
  ]) {
    const long = Array.from({ length: count }, (_, x) => ({ x: 20 * x, z: 0 }))
    expect(traceRoute(long, 25)?.d.match(/[ML]/g)).toHaveLength(kept)
    expect(traceRoute(long, 25)?.end.x).toBe(20 * (count - 1))
  }
})

test.each([
  ['a desktop', 1280, 720, 449, 374, 290],
  ['a high window', 1280, 1400, 449, 374, 290],
  ['a phone', 390, 844, 600, 540, 330],
  ['a phone on its side', 844, 390, 290, 230, 200],
])('on %s the photo and the numbers share the window', (_name, width, height, stack, photo, stats) => {
  const measured: Measured = { window: { width, height }, stack, photo, stats, statsBottom: 0.07 * height }
  const { base, slide, scale, statsScale } = layoutEnding(measured)
  const middle = height / 2 + base + slide
  const photoTop = middle - (stack / 2) * scale
  const photoBottom = photoTop + photo * scale
  const statsTop = 0.93 * height - stats * statsScale
  // The layout aims for margins of 8 and 16 pixels. Rounding `slide` can cost half a pixel, so the
  // limits are one lower.
  expect(photoTop).toBeGreaterThanOrEqual(7)
  expect(statsTop).toBeGreaterThanOrEqual(photoBottom + 15)
  expect(layoutEnding({ ...measured, photo: 0 }).statsScale).toBe(1)
})

test.each([
  [360, 640],
  [390, 844],
])('on an upright phone of %i × %i the birds have room between the photo and the numbers', (width, height) => {
  const measured = { window: { width, height }, stack: 300, photo: 240, stats: 277, statsBottom: 15 }
  const { base, slide, scale, statsScale } = layoutEnding(measured)
  const photoBottom = height / 2 + base + slide + (240 - 300 / 2) * scale
  // On 360 × 640 the photo ends at 199.8 and the statistics start at 348, which leaves 148.2.
  // Without the extra 57 pixels that make up for shrinking about the middle, only 91.2 would
  // remain.
  expect(height - 15 - 277 * statsScale - photoBottom).toBeGreaterThan(140)
})
