/*
 * Checks that the generated textures tile, by comparing the red of neighbouring pixels across the
 * wrapping edges, and that the leafy factors average about 1 and convert to the right bytes.
 */
import { expect, it } from 'vitest'
import { FOLIAGE_CLUMP_TEXTURE_SIZE, foliagePixelsToBytes, generateFoliageClumpPixels } from './foliagePixels'
import { fillGradientNoise } from './noiseFills'

/**
 * The largest difference in red between neighbouring pixels: in the middle of the picture, and across the edges where
 * it repeats.
 */
function steps(red: (x: number, y: number) => number, size: number) {
  const step = (x: number, y: number) =>
    Math.max(
      Math.abs(red(x, y) - red((x + 1) % size, y)),
      Math.abs(red(y, x) - red(y, (x + 1) % size)), // the same for rows
    )
  const column = (x: number) => Array.from({ length: size }, (_, y) => step(x, y))
  // At x = size - 1 the neighbour wraps to 0, so this line of pixels measures the seam, for
  // columns and rows alike.
  return { seam: Math.max(...column(size - 1)), inside: Math.max(...column(size / 2)) }
}

it('noise repeats without a seam', () => {
  const data = new Uint8ClampedArray(4 * 64 * 64)
  fillGradientNoise({ data }, 64)
  const { seam } = steps((x, y) => data[4 * (64 * y + x)], 64)
  expect(seam).toBeLessThan(50)
  // A flat image would pass the seam check too, so some red value must be clearly bright.
  expect(Math.max(...data.filter((_, i) => i % 4 === 0))).toBeGreaterThan(150)
})

it('leafy patches repeat without a seam and keep the mean brightness of the ground', () => {
  const size = FOLIAGE_CLUMP_TEXTURE_SIZE
  const field = generateFoliageClumpPixels()
  const { seam, inside } = steps((x, y) => field[3 * (size * y + x)], size)
  expect(seam).toBeLessThan(1.5 * inside)
  expect(field.reduce((sum, factor) => sum + factor, 0) / field.length).toBeCloseTo(1, 1)
  // 0.5 becomes 63.75, rounded to 64; 3 exceeds the range and stops at 255. The last byte is
  // alpha.
  expect([...foliagePixelsToBytes(new Float32Array([1, 0.5, 3]))]).toEqual([128, 64, 255, 255])
})
