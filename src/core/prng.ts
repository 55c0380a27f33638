/** A random generator. Every call returns the next number in [0, 1). */
export type Random = () => number

/** Returns a random item of a list. */
export const pick = <Item>(list: readonly Item[], random: Random = Math.random): Item =>
  list[Math.floor(list.length * random())]

/** The mulberry32 generator, with 32 bits of state. Any number is a valid seed. */
export function mulberry32(seed: number): Random {
  let state = seed | 0
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let z = Math.imul(state ^ (state >>> 15), state | 1)
    z = (z + Math.imul(z ^ (z >>> 7), z | 61)) ^ z
    return ((z ^ (z >>> 14)) >>> 0) / 4294967296
  }
}

/** Park and Miller's minimal standard generator, for whole seeds from 1 to 2147483646. */
export function parkMiller(seed: number): Random {
  let state = seed
  return () => {
    state = (16807 * state) % 2147483647 // below 2^46: exact in a double
    return (state - 1) / 2147483646
  }
}

/** The generator with which the host moves the soulmate: 31 bits, exact integers. May return 1. */
export function createSeededRng(seed: number): Random {
  let state = seed
  return () => {
    state = (Math.imul(1103515245, state) + 12345) & 0x7fffffff
    return state / 2147483647
  }
}

/**
 * The wind's generator: the same recurrence as `createSeededRng`, but in doubles. Its product is rounded above 2^53,
 * and every peer replays a shared seed with just this rounding. May return 1.
 */
export function windRandom(seed: number): Random {
  let state = seed & 0x7fffffff || 1
  return () => {
    state = (1103515245 * state + 12345) % 2147483648
    return state / 2147483647
  }
}

/** Returns a number in [0, 1) that depends only on `x`, so that trees, buoys and lamps look the same every time. */
export function seededRandom(x: number): number {
  const v = 43758.5453 * Math.sin(12.9898 * x + 78.233)
  return v - Math.floor(v)
}

/** Returns a number from 0 to 1 that depends only on the whole number `n`. */
export function hashIntToUnit(n: number): number {
  let x = n | 0
  for (let i = 0; i < 2; i++) x = (0x45d9f3b * ((x >> 16) ^ x)) | 0
  return ((x ^ (x >> 16)) & 0x7fffffff) / 0x7fffffff
}
