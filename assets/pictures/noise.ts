/** A random number in [0, 1) for each pair of whole numbers, always the same one. */
export function hash(x: number, y: number): number {
  let h = Math.imul(x | 0, 0x27d4eb2d) ^ Math.imul(y | 0, 0x165667b1)
  h = Math.imul(h ^ (h >>> 15), 0x85ebca6b)
  h = Math.imul(h ^ (h >>> 13), 0xc2b2ae35)
  return ((h ^ (h >>> 16)) >>> 0) / 4294967296
}

/** Smooth noise from 0 to 1, with hills about one unit apart. */
export function hills(x: number, y: number): number {
  const left = Math.floor(x)
  const top = Math.floor(y)
  const u = ease(x - left)
  const v = ease(y - top)
  const upper = hash(left, top) * (1 - u) + hash(left + 1, top) * u
  const lower = hash(left, top + 1) * (1 - u) + hash(left + 1, top + 1) * u
  return upper * (1 - v) + lower * v
}

/** Noise from 0 to 1 with finer and finer detail. */
export function clouds(x: number, y: number, layers = 5): number {
  let sum = 0
  let height = 0.5
  for (let layer = 0; layer < layers; layer++) {
    sum += height * hills(x, y)
    const turned = 1.6 * x - 1.2 * y + 17
    y = 1.2 * x + 1.6 * y + 5
    x = turned
    height *= 0.5
  }
  return sum / (1 - 0.5 ** layers)
}

const ease = (t: number) => t * t * (3 - 2 * t)
