import { mix, smoothstep } from '@/core/maths'
import { clouds } from './noise'
import type { Sight } from './sight'

export type Colour = [red: number, green: number, blue: number]

/** Converts a CSS colour to linear light, in which colours can be added. */
export function light(hex: string): Colour {
  const channel = (at: number) => {
    const value = Number.parseInt(hex.slice(at, at + 2), 16) / 255
    return value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4
  }
  return [channel(1), channel(3), channel(5)]
}

export const skylight = light('#b9b6d6')
export const sunlight = light('#ffb681')
export const lampLight = light('#ffb765')

const zenith = light('#5d6d9e')
const high = light('#a9a6c8')
const low = light('#e9b9b0')
const horizon = light('#f7cfa6')
const glow = light('#ffb56b')
const dusk = light('#6f6d9c')
const cloudShade = light('#8d86ad')
const cloudLight = light('#ffd9bd')

/** Sky and haze at sunrise. */
export class Air {
  readonly #sun: readonly [number, number, number]
  /** Colours of distant haze, one for each direction: those of the sky just above it. */
  readonly #haze = new Float32Array(3 * (2 * hazeSteps + 1))

  /** `turn` and `above`: degrees of the sun to the right and above the horizon. */
  constructor(turn: number, above: number) {
    const rad = Math.PI / 180
    this.#sun = [
      Math.sin(turn * rad) * Math.cos(above * rad),
      Math.sin(above * rad),
      Math.cos(turn * rad) * Math.cos(above * rad),
    ]
    const shade: Colour = [0, 0, 0]
    for (let number = 0; number <= 2 * hazeSteps; number++) {
      const angle = (number / hazeSteps - 1) * Math.PI
      this.#clear(shade, Math.sin(angle), 0.015, Math.cos(angle))
      this.#haze.set(shade, 3 * number)
    }
  }

  /** How close a direction is to the sun: 1 in its middle, 0 from a right angle on. */
  towardsSun(x: number, y: number, z: number): number {
    return Math.max(0, x * this.#sun[0] + y * this.#sun[1] + z * this.#sun[2])
  }

  sky(out: Colour, x: number, y: number, z: number): void {
    this.#clear(out, x, y, z)
    if (y < 0.01) return
    // Thin clouds, drawn out by the wind. They are denser towards the horizon, where one looks along them.
    const far = 1 / (y + 0.07)
    const u = x * far
    const v = z * far
    const combed = clouds(u * 0.9 + 3, v * 0.42 + 0.8 * clouds(u * 0.7, v * 0.7, 3), 6)
    const cover = smoothstep(0.5, 0.78, combed) * smoothstep(0.02, 0.12, y)
    const sunny = this.towardsSun(x, y, z) ** 5
    const edge = smoothstep(0.85, 0.3, cover)
    for (let i = 0; i < 3; i++) {
      const cloud = mix(cloudShade[i], cloudLight[i], Math.min(1, 0.25 + 0.5 * edge + 0.6 * sunny)) * (1 + 0.5 * sunny)
      out[i] = mix(out[i], cloud, 0.75 * cover)
    }
  }

  #clear(out: Colour, x: number, y: number, z: number): void {
    const up = Math.max(0, y)
    const near = this.towardsSun(x, y, z)
    const wide = near * near * near * near * near
    const tight = squared(near, 6)
    const disc = squared(tight, 5)
    const warm = smoothstep(0.2, 1, near)
    for (let i = 0; i < 3; i++) {
      const base = mix(
        mix(low[i], horizon[i], warm),
        mix(high[i], zenith[i], smoothstep(0.1, 0.62, up)),
        smoothstep(-0.02, 0.3, up),
      )
      out[i] = base + glow[i] * (0.22 * wide + 0.45 * tight + 3 * disc)
    }
  }

  /** Adds the haze before a point that is seen from the height `from`. It is thickest near the ground. */
  veil(out: Colour, { dx, dz, distance, y }: Sight, from: number): void {
    const to = Math.max(0, y)
    const thin = 95 // metres of height in which the haze loses two thirds
    const fall = (from - to) / thin
    const mean = Math.abs(fall) < 1e-3 ? Math.exp(-to / thin) : (Math.exp(-to / thin) - Math.exp(-from / thin)) / fall
    const clear = Math.exp(-distance * (0.0001 + 0.0008 * mean))
    // Near haze is still in shadow. Distant haze has the colour of the morning sky.
    const lit = smoothstep(200, 3600, distance)
    const shade = 3 * Math.round((Math.atan2(dx, dz) / Math.PI + 1) * hazeSteps)
    for (let i = 0; i < 3; i++) out[i] = mix(mix(dusk[i], this.#haze[shade + i], lit), out[i], clear)
  }
}

/** How many colours of haze there are for half a turn. */
const hazeSteps = 720

/** Squares a value again and again, which is faster than a power. */
function squared(value: number, times: number): number {
  for (let i = 0; i < times; i++) value *= value
  return value
}
