import { mix } from '@/core/maths'

/** Width and height of the texture in pixels. */
export const FOLIAGE_CLUMP_TEXTURE_SIZE = 512
/** Width and height of the ground that the texture covers, in metres. */
export const FOLIAGE_CLUMP_WORLD_SIZE = 192

const SIZE = FOLIAGE_CLUMP_TEXTURE_SIZE
const WORLD = FOLIAGE_CLUMP_WORLD_SIZE
const PIXEL = WORLD / SIZE
const DARK = [0.74, 0.87, 0.7]
const LIGHT = [1.2, 1.24, 1.06]

interface Layer {
  cells: number
  /** A cell gets a patch if its random number is above this value. */
  threshold: number
  radius: number
  radiusRange: number
  salt: number
}

const LAYERS: Layer[] = [
  { cells: 23, threshold: -1, radius: 0.62, radiusRange: 0.38, salt: 0 },
  { cells: 6, threshold: 0.62, radius: 0.28, radiusRange: 0.3, salt: 57 },
]

const wrap = (i: number, size: number) => ((i % size) + size) % size

function hash(x: number, y: number, salt: number): number {
  const w = 43758.5453 * Math.sin(419.2 * x + 371.9 * y + 93.7 * salt)
  return w - Math.floor(w)
}

/** Value noise. It repeats after `period` cells, if given. */
function noise(x: number, y: number, salt: number, period = Number.POSITIVE_INFINITY): number {
  const [i, j] = [Math.floor(x), Math.floor(y)]
  const [p, q] = [x - i, y - j].map((f) => f * f * (3 - 2 * f))
  const at = (column: number, row: number) =>
    period < Number.POSITIVE_INFINITY ? hash(wrap(column, period), wrap(row, period), salt) : hash(column, row, salt)
  return mix(mix(at(i, j), at(i + 1, j), p), mix(at(i, j + 1), at(i + 1, j + 1), p), q)
}

const tilingNoise = (x: number, y: number, cells: number, salt: number) =>
  noise((x / WORLD) * cells, (y / WORLD) * cells, salt, cells)

/** Factors for red, green and blue, pixel by pixel; 1 where there is no patch. The texture can be tiled. */
export function generateFoliageClumpPixels(): Float32Array {
  const field = new Float32Array(3 * SIZE * SIZE).fill(1)
  for (const layer of LAYERS) {
    for (let cy = 0; cy < layer.cells; cy++) for (let cx = 0; cx < layer.cells; cx++) paintDaub(field, layer, cx, cy)
  }
  return field
}

/** Paints one patch: a rounded square with a ragged edge, rotated and stretched. */
function paintDaub(
  field: Float32Array,
  { cells, threshold, radius, radiusRange, salt }: Layer,
  cx: number,
  cy: number,
) {
  const draw = (dx: number, dy: number) => hash(cx + dx, cy + dy, salt)
  if (draw(5.1, 8.7) <= threshold) return
  const cell = WORLD / cells
  const soft = Math.max((PIXEL / cell) * 1.2, 0.01)
  let x = (cx + 0.15 + 0.7 * draw(31.7, 17.3)) * cell
  let y = (cy + 0.15 + 0.7 * draw(8.2, 27.9)) * cell
  x += 7 * (tilingNoise(x, y, 7, 11) - 0.5)
  y += 7 * (tilingNoise(x, y, 7, 29) - 0.5)

  const angle = draw(1.7, 4.2) * 2 * Math.PI
  const stretch = 1 + 1.4 * draw(12.4, 3.3)
  const ragged = 0.2 + 0.34 * draw(2.9, 15.6)
  const size = radius + radiusRange * draw(9.3, 2.4)
  const opacity = 0.68 + 0.28 * draw(19.2, 7.5)
  const tone = 0.45 * tilingNoise(x, y, 12, 41) + 0.55 * draw(22.1, 6.4)
  const color = DARK.map((dark, channel) => mix(dark, LIGHT[channel], tone))

  const [sin, cos] = [Math.sin(angle), Math.cos(angle)]
  const reach = (size + 0.55 * ragged + soft) * cell
  for (let py = Math.floor((y - reach) / PIXEL); py <= Math.ceil((y + reach) / PIXEL); py++) {
    for (let px = Math.floor((x - reach) / PIXEL); px <= Math.ceil((x + reach) / PIXEL); px++) {
      const dx = ((px + 0.5) * PIXEL - x) / cell
      const dy = ((py + 0.5) * PIXEL - y) / cell
      let away = (((cos * dx - sin * dy) * stretch) ** 4 + (sin * dx + cos * dy) ** 4) ** 0.25
      if (away - 0.5 * ragged > size + soft) continue
      if (away + 0.5 * ragged > size - soft) away += (noise(8 * dx + 5 * cx, 8 * dy + 5 * cy, 77) - 0.5) * ragged
      const z = Math.min(1, Math.max(0, (away - size + soft) / (2 * soft)))
      const cover = 1 - z * z * (3 - 2 * z)
      if (cover <= 0.003) continue
      const pixel = 3 * (wrap(py, SIZE) * SIZE + wrap(px, SIZE))
      for (let channel = 0; channel < 3; channel++)
        field[pixel + channel] = mix(field[pixel + channel], color[channel], cover * opacity)
    }
  }
}

/** Converts the factors to RGBA bytes. A factor of 1 becomes middle grey (128), so that factors up to 2 fit. */
export function foliagePixelsToBytes(field: Float32Array): Uint8ClampedArray {
  const bytes = new Uint8ClampedArray((field.length / 3) * 4).fill(255)
  for (let i = 0; i < field.length; i++) bytes[Math.floor(i / 3) * 4 + (i % 3)] = (field[i] * 255) / 2
  return bytes
}
