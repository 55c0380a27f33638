import { type Channels, sampleRate } from './mp3'
import { decibels } from './signal'

type Biquad = readonly [b0: number, b1: number, b2: number, a1: number, a2: number]

/**
 * Filters that weigh frequencies as the ear does (ITU-R BS.1770), for 48 kHz: high ones count more, very low ones less.
 */
const ear: readonly Biquad[] = [
  [1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241, 0.73248077421585],
  [1, -2, 1, -1.99004745483398, 0.99007225036621],
]

/** The power of a sound as heard, in blocks of 400 ms that begin every 100 ms. A shorter sound is one block. */
function blocks(channels: Channels): number[] {
  const hop = sampleRate / 10
  const energy = new Float64Array(Math.max(4, Math.ceil(channels[0].length / hop)))
  for (const channel of channels) {
    const heard = ear.reduce(filter, channel)
    for (let i = 0; i < heard.length; i++) energy[Math.floor(i / hop)] += heard[i] ** 2
  }
  const sides = channels.length === 1 ? 2 : 1 // a single channel plays from both speakers
  const powers: number[] = []
  for (let i = 0; i + 4 <= energy.length; i++)
    powers.push((sides * (energy[i] + energy[i + 1] + energy[i + 2] + energy[i + 3])) / (4 * hop))
  return powers
}

function filter(input: Float32Array, [b0, b1, b2, a1, a2]: Biquad): Float32Array {
  const output = new Float32Array(input.length)
  let x1 = 0
  let x2 = 0
  let y1 = 0
  let y2 = 0
  for (let i = 0; i < input.length; i++) {
    const x = input[i]
    const y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2
    output[i] = y
    x2 = x1
    x1 = x
    y2 = y1
    y1 = y
  }
  return output
}

const mean = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length
const lufs = (power: number) => -0.691 + 10 * Math.log10(power)

/** Loudness of a whole piece in LUFS, without its quiet passages. */
export function pieceLoudness(channels: Channels): number {
  const audible = blocks(channels).filter((power) => lufs(power) > -70)
  const gate = mean(audible) / 10
  return lufs(mean(audible.filter((power) => power > gate)))
}

/** Loudness of a short sound in LUFS, at its loudest moment. */
export const soundLoudness = (channels: Channels) => lufs(Math.max(...blocks(channels)))

/** Changes a sound in place from its loudness `now` to the `wanted` one. Both are LUFS. */
export function level(channels: Channels, now: number, wanted: number): void {
  const gain = decibels(wanted - now)
  for (const channel of channels) {
    for (let i = 0; i < channel.length; i++) {
      channel[i] *= gain
      if (Math.abs(channel[i]) > 0.9) throw new Error(`audio: at ${wanted} LUFS this sound would clip`)
    }
  }
}
