/*
 * Checks the drift of the sky's lower colour and the pure helpers of its painter against fixed
 * values.
 */
import { expect, test } from 'vitest'
import { SkyDrift } from './SkyDrift'
import { bandOffset, catmullRomSpline, hexToRgb } from './skyPainter'

test('the lower edge of the sky wanders between its tones, even after a pause of an hour', () => {
  const drift = new SkyDrift()
  drift.begin('#474c62', ['#3d424f'])
  // A single frame covers 0.003 of the way, too little to change a hexadecimal digit.
  drift.step(1 / 60)
  expect(drift.color.getHexString('')).toBe('474c62')
  // The share, 0.003 * 3600 * 60 = 648, is capped at 1, so the colour lands on its target instead
  // of overshooting.
  drift.step(3600)
  expect(drift.color.getHexString('')).toBe('3d424f')
})

test.each([
  [3, [-1, 0, 1]],
  [4, [-1, -2, 1, 2]],
])('%i bands lie on both sides of their line', (count, offsets) => {
  expect(offsets.map((_, i) => bandOffset(i, count))).toEqual(offsets)
})

test('a curve goes through its values', () => {
  const curve = catmullRomSpline([3, 1, 4, 1])
  expect([0, 1 / 3, 2 / 3, 1].map((t) => Number(curve(t).toFixed(5)))).toEqual([3, 1, 4, 1])
})

test('only six hexadecimal digits are read as a colour', () => {
  expect(hexToRgb('A0ff10')).toEqual({ r: 160, g: 255, b: 16 })
  // Three digits don't match, so the fallback colour is returned.
  expect(hexToRgb('#fff')).toEqual({ r: 200, g: 160, b: 120 })
})
