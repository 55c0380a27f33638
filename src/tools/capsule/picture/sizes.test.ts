/*
 * Checks with worked numbers how large files are sized and how far previews are scaled down.
 */
import { expect, test } from 'vitest'
import { shrinkTo } from './shrinkTo'
import { getHiResExportDimensions, previewScale } from './sizes'

// The factor is at least 4: 1232 × 706 becomes 4928 × 2824. For 920 it is 4096 / 920, about 4.45.
test.each([
  [1232, 706, 16384, 4928, 2824],
  [1232, 706, 4096, 4096, 2347],
  [920, 430, 8192, 4096, 1914],
  [748, 896, 8192, 4096, 4906],
  [748, 896, 4096, 3419, 4096],
  [3840, 1240, 8192, 8192, 2645],
  [6000, 2000, 16384, 16384, 5461],
])('a large file of the format %i × %i fits into %i pixels on each side', (width, height, limit, wide, high) => {
  expect(shrinkTo(getHiResExportDimensions({ width, height }), limit)).toEqual({ width: wide, height: high })
})

test('formats are shown to the same scale, smaller if the panel would cover them, and even in a tiny window', () => {
  const page = { width: 1920, height: 1080 }
  expect(1232 * previewScale(page, { width: 1232, height: 706 })).toBeCloseTo(603.17)
  // The panel decides here: 1920 - 40 - 320 leaves 1560 pixels.
  expect(3840 * previewScale(page, { width: 3840, height: 1240 })).toBe(1560)
  expect(previewScale({ width: 9000, height: 9000 }, { width: 184, height: 184 })).toBe(1)
  // The height left is 150 - 200 = -50, so the lower limit of 0.02 applies.
  expect(previewScale({ width: 300, height: 150 }, { width: 184, height: 184 })).toBeGreaterThan(0)
})
