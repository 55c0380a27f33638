/*
 * Computes the cloud texture pixel by pixel from layered noise. For each wisp, `densityAt` gives a
 * density that fades to 0 away from the middle, and `paintPuffs` turns it into a nearly white
 * colour and an opacity. It awaits `turn` every 32 rows, so the long work is done in portions.
 */
import { DataTexture, LinearFilter } from 'three'
import { ImprovedNoise } from 'three/addons/math/ImprovedNoise.js'
import type { Turn } from '../scenery'

const PUFFS = [
  { scale: 0.008, octaves: 6, persistence: 0.5, threshold: 0.25, offset: 0 },
  { scale: 0.01, octaves: 5, persistence: 0.55, threshold: 0.2, offset: 100 },
  { scale: 0.007, octaves: 7, persistence: 0.45, threshold: 0.28, offset: 200 },
  { scale: 0.012, octaves: 5, persistence: 0.5, threshold: 0.22, offset: 300 },
]

/**
 * Paints four white wisps into one texture, two by two in squares that are `size` pixels wide. None reaches the edge of
 * its square.
 */
export async function paintPuffs(turn: Turn, size = 256): Promise<DataTexture> {
  // Densities can exceed 1, so colours may pass 255; the clamped array caps them where a plain one
  // would wrap round.
  const pixels = new Uint8ClampedArray(4 * (2 * size) ** 2)
  const noise = new ImprovedNoise()
  for (const [i, puff] of PUFFS.entries()) {
    for (let y = 0; y < size; y++) {
      if (y % 32 === 0) await turn()
      for (let x = 0; x < size; x++) {
        const density = densityAt(noise, puff, x, y, size)
        const row = y + (i >> 1) * size
        // The lowest bit of `i` picks the column and the next one the row: wisp 3 starts at pixel
        // (256, 256) when `size` is 256.
        const at = 4 * (2 * size * row + x + (i & 1) * size)
        pixels[at] = 240 + Math.floor(15 * density)
        pixels[at + 1] = 245 + Math.floor(10 * density)
        pixels[at + 2] = 250 + Math.floor(5 * density)
        // Opacity peaks at 0.85 * 255, about 217, from a density of 0.51 on.
        pixels[at + 3] = 0.85 * Math.min(255, 500 * density)
      }
    }
  }
  const texture = new DataTexture(pixels, 2 * size, 2 * size)
  // A `DataTexture` takes the nearest pixel by default, which would make enlarged puffs blocky.
  texture.minFilter = texture.magFilter = LinearFilter
  texture.needsUpdate = true
  return texture
}

function densityAt(noise: ImprovedNoise, puff: (typeof PUFFS)[number], x: number, y: number, size: number): number {
  const middle = size / 2
  // Reaches 0 at about 66% of the way to the side edges and 47% of the way to the upper and lower
  // ones.
  const falloff = 1 - 1.8 * Math.sqrt(0.7 * (x / middle - 1) ** 2 + 1.4 * (y / middle - 1) ** 2)
  if (falloff <= 0) return 0 // true for three quarters of all pixels, which need no noise
  const { octaves, persistence, threshold, offset } = puff
  // Shifts x and y by the same slowly varying amount, up to about 15 pixels, which bends the
  // noise.
  const warp = 15 * noise.noise(0.02 * x + offset, 0.02 * y, 0)
  let [sum, norm, amplitude, frequency] = [0, 0, 1, puff.scale]
  for (let octave = 0; octave < octaves; octave++) {
    sum += noise.noise((x + warp) * frequency + offset, (y + warp) * frequency + offset, offset) * amplitude
    norm += amplitude
    amplitude *= persistence
    frequency *= 2.1
  }
  // Dividing by `norm` keeps the range independent of the number of octaves. A sum of 0 with
  // threshold 0.25 gives 0.75 ** 1.1, about 0.73, in the middle of the wisp.
  return (3 * Math.max(0, (sum / norm + 1) / 2 - threshold)) ** 1.1 * falloff
}
