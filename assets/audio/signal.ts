import { mulberry32, type Random } from '@/core/prng'
import { sampleRate } from './mp3'

/** Seconds as a number of samples. */
export const samples = (seconds: number) => Math.round(seconds * sampleRate)

/** Frequency of a note by its MIDI number. */
export const hertz = (midi: number) => 440 * 2 ** ((midi - 69) / 12)

/** The factor that changes a signal by so many decibels. */
export const decibels = (level: number) => 10 ** (level / 20)

/** White noise from -1 to 1, always the same for one seed. */
export function noise(length: number, seed: number): Float32Array {
  const random: Random = mulberry32(seed)
  return Float32Array.from({ length }, () => 2 * random() - 1)
}

/**
 * Adds a fading sine wave, the sound of one mode of a string, a bar or a bell. It is made by a pointer that turns and
 * shrinks by the same factor every sample. `half`: seconds in which it falls to half its height.
 */
export function ring(out: Float32Array, hz: number, half: number, gain: number, phase = 0): void {
  if (hz > sampleRate * 0.45) return
  const angle = (2 * Math.PI * hz) / sampleRate
  const shrink = 0.5 ** (1 / (half * sampleRate))
  const cos = shrink * Math.cos(angle)
  const sin = shrink * Math.sin(angle)
  let x = gain * Math.cos(phase)
  let y = gain * Math.sin(phase)
  for (let i = 0; i < out.length; i++) {
    out[i] += y
    const turned = x * cos - y * sin
    y = x * sin + y * cos
    x = turned
  }
}

/** How far a one-pole filter goes towards its input in one sample. */
export const pole = (hz: number) => 1 - Math.exp((-2 * Math.PI * hz) / sampleRate)

/** Removes frequencies above `hz` in place, by 6 dB an octave. */
export function lowPass(signal: Float32Array, hz: number): Float32Array {
  const step = pole(hz)
  let y = 0
  for (let i = 0; i < signal.length; i++) signal[i] = y += step * (signal[i] - y)
  return signal
}

/** Removes frequencies below `hz` in place, by 6 dB an octave. */
export function highPass(signal: Float32Array, hz: number): Float32Array {
  const step = pole(hz)
  let y = 0
  for (let i = 0; i < signal.length; i++) {
    y += step * (signal[i] - y)
    signal[i] -= y
  }
  return signal
}

/** Fades both ends of a signal in place, over so many seconds each. */
export function fade(signal: Float32Array, rise: number, fall: number): Float32Array {
  const curve = (part: number) => 0.5 - 0.5 * Math.cos(Math.PI * part)
  const up = Math.min(signal.length, samples(rise))
  const down = Math.min(signal.length, samples(fall))
  for (let i = 0; i < up; i++) signal[i] *= curve(i / up)
  for (let i = 0; i < down; i++) signal[signal.length - 1 - i] *= curve(i / down)
  return signal
}

/**
 * Moves the beginning of a loop by up to 20 ms, to where all channels are nearest to zero. Players that convert the
 * sample rate expect silence before and after it, so any other beginning would click.
 */
export function beginCalmly(loop: readonly Float32Array[]): Float32Array[] {
  const height = (i: number) =>
    loop.reduce((sum, channel) => sum + Math.abs(channel[i]) + Math.abs(channel.at(i - 1) ?? 0), 0)
  let calm = 0
  for (let i = 1; i < samples(0.02); i++) if (height(i) < height(calm)) calm = i
  return loop.map((channel) => {
    const turned = new Float32Array(channel.length)
    turned.set(channel.subarray(calm))
    turned.set(channel.subarray(0, calm), channel.length - calm)
    return turned
  })
}

/** The value at `part`, 0 to 1, of a smooth line through values in equal steps. */
export function glide(values: readonly number[], part: number): number {
  const place = Math.min(part, 0.999999) * (values.length - 1)
  const before = Math.floor(place)
  const share = place - before
  return values[before] + (values[before + 1] - values[before]) * share * share * (3 - 2 * share)
}
