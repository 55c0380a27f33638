/** A point or direction in the ground plane. */
export interface Flat {
  x: number
  z: number
}

/** Factor with which the smoothed noise reaches -1 and 1. */
const GAIN = 1.8

/**
 * How wrong pigeons at a place are about the direction of a section, -1 to 1. It is similar for places near one
 * another, and always the same for the same place. `cell` is the size of the noise in world units.
 */
export function bearingNoise(place: Flat, cell: number, target: Flat): number {
  const x = place.x / cell
  const z = place.z / cell
  const [i, j] = [Math.floor(x), Math.floor(z)]
  const [along, down] = [smooth(x - i), smooth(z - j)]
  const row = (j: number) => {
    const west = randomCorner(i, j, target.x, target.z)
    return west + (randomCorner(i + 1, j, target.x, target.z) - west) * along
  }
  const north = row(j)
  const value = (north + (row(j + 1) - north) * down) * GAIN
  return Math.min(1, Math.max(-1, value))
}

/** Pseudo-random number from -1 to 1, always the same for the same four integers. */
export function randomCorner(a: number, b: number, c: number, d: number): number {
  let hash = Math.imul(a, 73856093) ^ Math.imul(b, 19349663) ^ Math.imul(c, 83492791) ^ Math.imul(d, 26951431)
  hash = Math.imul(hash ^ (hash >>> 15), 2246822519)
  hash = Math.imul(hash ^ (hash >>> 13), 3266489917)
  return ((hash >>> 0) / 0xffffffff) * 2 - 1
}

const smooth = (t: number): number => t * t * (3 - 2 * t)
