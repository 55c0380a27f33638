import { mulberry32, type Random } from '@/core/prng'

/**
 * Hashes whole numbers to 32 bits. Every random choice of a generated city comes from here: from the city's seed, then
 * a word and integers that name the decision. The arithmetic is exact, so that a seed gives the same city on every
 * machine. `^` brings any number to 32 bits.
 */
export function hashInts(a: number, b = 0, c = 0, d = 0): number {
  let s = 0x9e3779b9 ^ a
  s = Math.imul(s ^ b, 0x85ebca6b)
  s ^= s >>> 13
  s = Math.imul(s ^ c, 0xc2b2ae35)
  s ^= s >>> 16
  s = Math.imul(s ^ d, 0x27d4eb2f)
  return (s ^ (s >>> 15)) >>> 0
}

/**
 * Hashes words letter by letter and numbers rounded down. 'ab', 'c' gives the same as 'abc'. Where thousands of
 * decisions share a word, hash the word once and continue from there: `hash01(word, i, j)`.
 */
export function hashList(seed: number, ...keys: (string | number)[]): number {
  let hash = seed >>> 0
  for (const key of keys) {
    if (typeof key === 'number') hash = hashInts(hash, Math.floor(key))
    else for (let i = 0; i < key.length; i++) hash = hashInts(hash, key.charCodeAt(i))
  }
  return hash
}

export const rngFor = (seed: number, ...keys: (string | number)[]): Random => mulberry32(hashList(seed, ...keys))

const toUnit = 1 / 4294967296 // a power of two, so that the product is exact

export const hash01 = (seed: number, ...keys: (string | number)[]): number => hashList(seed, ...keys) * toUnit

/** Equals `hash01(word, i, j)` for whole numbers, but makes no list: for loops. */
export const hashPair01 = (word: number, i: number, j: number): number => hashInts(hashInts(word, i), j) * toUnit

const quinticFade = (t: number): number => t * t * t * (t * (6 * t - 15) + 10)

export function valueNoise1D(seed: number, x: number): number {
  const i = Math.floor(x)
  const low = hashInts(seed, i) * toUnit
  const high = hashInts(seed, i + 1) * toUnit
  return low + (high - low) * quinticFade(x - i)
}

function valueNoise2D(seed: number, x: number, z: number): number {
  const ix = Math.floor(x)
  const iz = Math.floor(z)
  const west = hashInts(seed, ix)
  const east = hashInts(seed, ix + 1)
  const c00 = hashInts(west, iz) * toUnit
  const c10 = hashInts(east, iz) * toUnit
  const c01 = hashInts(west, iz + 1) * toUnit
  const c11 = hashInts(east, iz + 1) * toUnit
  const fx = quinticFade(x - ix)
  const a = c00 + (c10 - c00) * fx
  const b = c01 + (c11 - c01) * fx
  return a + (b - a) * quinticFade(z - iz)
}

/** Fractal noise: every octave half as strong and twice as fine as the one before it. */
export function fbm2D(seed: number, x: number, z: number, octaves = 3): number {
  let sum = 0
  let norm = 0
  let amplitude = 0.5
  let frequency = 1
  for (let octave = 0; octave < octaves; octave++) {
    sum += amplitude * valueNoise2D(hashInts(seed, octave), x * frequency, z * frequency)
    norm += amplitude
    amplitude *= 0.5
    frequency *= 2
  }
  return sum / norm
}
