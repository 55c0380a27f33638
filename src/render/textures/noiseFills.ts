/*
 * Fills images with opaque grey noise, either smooth and tiling or independent for each pixel. The
 * smooth kind blends random slopes at the corners of a grid and sums three such grids of rising
 * frequency. Both kinds draw on Math.random, so results differ between calls.
 */
import { mix } from '@/core/maths'

/** RGBA bytes, as in `ImageData`. */
type Pixels = Uint8ClampedArray

/**
 * Runs from 0 to 1 with no slope at either end, so neighbouring cells join without a crease.
 */
const fade = (t: number) => t * t * t * (t * (6 * t - 15) + 10)

/** Fills an image with gradient noise in three octaves. It can be tiled. */
export function fillGradientNoise({ data }: { data: Pixels }, size: number): void {
  const octaves = [
    { frequency: 4, amplitude: 0.55 },
    { frequency: 8, amplitude: 0.3 },
    { frequency: 16, amplitude: 0.15 },
  ].map(({ frequency, amplitude }) => ({ frequency, amplitude, slopes: randomSlopes(frequency) }))
  for (let y = 0; y < size; y++) {
    for (let x = 0; x < size; x++) {
      let sum = 0
      for (const { frequency, amplitude, slopes } of octaves)
        sum += amplitude * gradientNoise((x / size) * frequency, (y / size) * frequency, slopes)
      // A sum of 0 gives 128 and 0.3 gives 218; sums beyond about 0.42 either way are clamped by
      // the array.
      writeGrey(data, y * size + x, Math.round(128 + 300 * sum))
    }
  }
}

/** Fills an image with white noise: every pixel has a random grey. */
export function fillWhiteNoise({ data }: { data: Pixels }): void {
  for (let i = 0; i < data.length / 4; i++) writeGrey(data, i, 255 * Math.random())
}

function writeGrey(data: Pixels, pixel: number, grey: number): void {
  data.fill(grey, 4 * pixel, 4 * pixel + 3)
  data[4 * pixel + 3] = 255
}

type Slope = readonly [x: number, y: number]

const randomSlopes = (frequency: number): Slope[][] =>
  Array.from({ length: frequency }, () =>
    Array.from({ length: frequency }, () => {
      const angle = 2 * Math.PI * Math.random()
      return [Math.cos(angle), Math.sin(angle)] as const
    }),
  )

function gradientNoise(x: number, y: number, slopes: Slope[][]): number {
  const [column, row] = [Math.floor(x), Math.floor(y)]
  const [p, q] = [x - column, y - row]
  const rise = (dx: number, dy: number) => {
    // The remainder makes the image tile: at frequency 4, the right corner of column 3 takes its
    // slope from column 0.
    const [slopeX, slopeY] = slopes[(row + dy) % slopes.length][(column + dx) % slopes.length]
    return slopeX * (p - dx) + slopeY * (q - dy)
  }
  return mix(mix(rise(0, 0), rise(1, 0), fade(p)), mix(rise(0, 1), rise(1, 1), fade(p)), fade(q))
}
