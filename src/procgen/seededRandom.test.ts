/*
 * Pins hashes, random streams and noise to exact values, because a changed number would turn a
 * seed into a different city.
 */
import { describe, expect, test } from 'vitest'
import { fbm2D, hash01, hashInts, hashList, hashPair01, rngFor, valueNoise1D } from './seededRandom'

describe('hashes', () => {
  // The first step joins `a` and `b` by `^` alone, so (1) and (0, 1) give the same hash. As 32
  // bits, -1 and 4294967295 are the same number.
  test.each([
    [hashInts(0), 0xa3b5e32c],
    [hashInts(1), 0x68d44a7a],
    [hashInts(0, 1), 0x68d44a7a],
    [hashInts(0, -1), 0x4dd0fd99],
    [hashInts(0, 4294967295), 0x4dd0fd99],
    [hashList(0, 'abc'), 0xfe0f81d0],
    [hashList(0, 'ab', 'c'), 0xfe0f81d0],
    [hashList(-1), 4294967295],
  ])('%i is %i', (hash, expected) => expect(hash).toBe(expected))

  test('numbers are rounded down before they are hashed', () => {
    expect(hash01(9, 'k', 2.7)).toBe(hash01(9, 'k', 2))
    expect(hash01(9, 'k', -0.5)).toBe(hash01(9, 'k', -1))
    expect(hashPair01(hashList(9, 'k'), -3, 4)).toBe(hash01(9, 'k', -3, 4))
  })

  test('the same keys always give the same random numbers', () => {
    const stream = rngFor(0)
    expect([stream(), stream()]).toEqual([0.26642920868471265, 0.0003297457005828619])
    expect(rngFor(7, 'cell', -1, 2)()).toBe(rngFor(7, 'cell', -1, 2)())
  })
})

test('noise passes through its lattice values, flat there, and stays within 0 and 1', () => {
  expect(valueNoise1D(5, -3)).toBe(hashInts(5, -3) / 2 ** 32)
  // The fade has no slope at its ends. A linear blend could differ by nearly 1e-6 here and fail.
  expect(valueNoise1D(5, 2 - 1e-6)).toBeCloseTo(valueNoise1D(5, 2), 12)
  // With one octave the amplitude cancels out, which leaves the bare lattice value.
  expect(fbm2D(5, 4, -7, 1)).toBe(hash01(hashInts(5, 0), 4, -7))
  for (let i = 0; i < 500; i++) {
    const value = fbm2D(i, i * 0.37, -i * 1.13)
    expect(value >= 0 && value < 1).toBe(true)
  }
})
