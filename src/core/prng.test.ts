/*
 * Pins the generators to fixed sequences, since a changed digit would alter everything derived
 * from a seed.
 */
import { expect, test } from 'vitest'
import { createSeededRng, mulberry32, parkMiller, type Random, seededRandom, windRandom } from './prng'

/**
 * Scaling by a generator's divisor turns its fractions back into whole numbers.
 */
const take = (random: Random, count: number, scale = 1) =>
  Array.from({ length: count }, () => Math.round(random() * scale * 1e6) / 1e6)

test('every generator gives its published sequence', () => {
  const zero = mulberry32(0)
  expect([zero(), zero(), zero()]).toEqual([0.26642920868471265, 0.0003297457005828619, 0.2232720274478197])
  expect(mulberry32(2 ** 32 + 5)()).toBe(mulberry32(5)())
  expect(take(parkMiller(1), 3, 2147483646)).toEqual([16806, 282475248, 1622650072])
  expect(take(createSeededRng(1), 3, 2147483647)).toEqual([1103527590, 377401575, 662824084])
  // Departs from the sequence above at the second number, where the product exceeds 2^53 and is
  // rounded.
  expect(take(windRandom(1), 4, 2147483647)).toEqual([1103527590, 377401600, 333417792, 314102912])
  expect(seededRandom(0)).toBeCloseTo(0.182916, 5)
  expect(seededRandom(1)).toBeCloseTo(0.740085, 5)
})
