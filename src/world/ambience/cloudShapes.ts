import { DataArrayTexture, LinearFilter, RedFormat } from 'three'
import { ImprovedNoise } from 'three/addons/math/ImprovedNoise.js'
import { clamp } from '@/core/maths'

export const CLOUD_SHAPES = 5

/** Parameters of the cloud textures. Lengths are pixels. */
const LOOK = {
  size: 128,
  scales: [0.02, 0.08, 0.15],
  weights: [0.6, 0.3, 0.1],
  falloffRadius: 0.4, // share of the size
  densityPower: 1.5,
  densityOffset: 0.2,
}

/** Creates an array texture with one layer for each cloud shape. It holds the thickness of the cloud at each point. */
export function drawCloudShapes(): DataArrayTexture {
  const { size } = LOOK
  const pixels = new Uint8Array(size * size * CLOUD_SHAPES)
  const noise = new ImprovedNoise()
  let i = 0
  for (let shape = 0; shape < CLOUD_SHAPES; shape++)
    for (let y = 0; y < size; y++)
      for (let x = 0; x < size; x++) pixels[i++] = Math.round(255 * clamp(thickness(noise, shape, x, y), 0, 1))
  const texture = new DataArrayTexture(pixels, size, size, CLOUD_SHAPES)
  texture.format = RedFormat
  texture.minFilter = texture.magFilter = LinearFilter
  texture.needsUpdate = true
  return texture
}

function thickness(noise: ImprovedNoise, shape: number, x: number, y: number): number {
  const { size, scales, weights, falloffRadius, densityPower, densityOffset } = LOOK
  const falloff = 1 - Math.hypot(x - size / 2, y - size / 2) / (size * falloffRadius)
  if (falloff <= 0) return 0
  // The mean of the noise is raised, so that clouds are dense enough to be seen.
  const at = (scale: number) => 0.45 + 1.3 * noise.noise(scale * x, scale * y, 10 * shape + 0.5)
  const sum = weights[0] * at(scales[0] + 0.005 * shape) + weights[1] * at(scales[1]) + weights[2] * at(scales[2])
  return Math.max(0, (sum + densityOffset) * falloff) ** densityPower
}
