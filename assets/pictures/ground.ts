import { mix, smoothstep } from '@/core/maths'
import { type Air, type Colour, lampLight, light, skylight } from './air'
import { clouds, hash, hills } from './noise'
import type { Sight } from './sight'
import type { Town } from './Town'

const asphalt = light('#3a3c4e')
const deep = light('#2c3c58')
const mirrored: Colour = [0, 0, 0]

/** Paints the river, or a street with a pool of light under every lamp. */
export function paintGround(colour: Colour, sight: Sight, town: Town, air: Air): void {
  const { x, z } = sight
  const bank = town.fromRiver(x, z) - town.halfRiver(z)
  if (bank < 0) paintWater(colour, sight, bank, air)
  else paintStreet(colour, x, z, bank)
}

function paintStreet(colour: Colour, x: number, z: number, bank: number): void {
  const dim = 0.35 + 0.25 * hills(x / 30, z / 30)
  const fromLamp = bank < 22 ? Math.hypot(bank - 9, ((z + 1000) % 33) - 16.5) : toStreetLamp(x, z)
  const pool = 0.2 * Math.exp(-((fromLamp / 5.5) ** 2))
  for (let i = 0; i < 3; i++) colour[i] = asphalt[i] * skylight[i] * dim + pool * lampLight[i]
}

/** `bank`: distance to the bank as a negative number, metres. */
function paintWater(colour: Colour, { x, z, dx, dy, dz, distance }: Sight, bank: number, air: Air): void {
  // Waves look flatter with distance. What is left of them stretches the reflections.
  const calm = 1 / (1 + distance / 900)
  const tilt = 0.1 * calm * (clouds(x / 7, z / 2.6, 4) - 0.5)
  const sway = 0.05 * calm * (clouds(x / 3 + 40, z / 4, 3) - 0.5)
  const [mx, my, mz] = [dx - 2 * dy * sway, -dy + 2 * tilt, dz - 2 * dy * tilt]
  const length = Math.hypot(mx, my, mz)
  const up = Math.max(0.01, my / length)
  air.sky(mirrored, mx / length, up, mz / length)
  const mirror = 0.12 + 0.88 * (1 - up) ** 3
  const shore = 0.55 * smoothstep(-26, 0, bank + 8 * (hills(x / 7, z / 40) - 0.5))
  for (let i = 0; i < 3; i++) colour[i] = mix(deep[i] * 0.5, mirrored[i], mirror) * (1 - shore)
}

/** Distance to the lamp of this stretch of street, metres. */
function toStreetLamp(x: number, z: number): number {
  const [column, row] = [Math.floor(x / 27), Math.floor(z / 27)]
  return Math.hypot(x - 27 * (column + 0.4 + 0.2 * hash(column, row)), z - 27 * (row + 0.4 + 0.2 * hash(row, column)))
}
