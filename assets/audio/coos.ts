import { sampleRate } from './mp3'
import { fade, glide, lowPass, noise, samples } from './signal'

interface Syllable {
  /** Seconds after the beginning of the coo. */
  at: number
  /** Duration in seconds. */
  length: number
  /** Pitches that the voice glides through, in equal steps. */
  hz: readonly number[]
  /** Loudness, 0 to 1. */
  force: number
  /** Strength of the rolling throat, the "rr" in "roo", 0 to 1. */
  roll?: number
}

interface Coo {
  seed: number
  /** How often a second the rolling throat closes. */
  rolling: number
  breath: number
  syllables: readonly Syllable[]
}

/** The player's "coo-ROO-coo", and three different answers. */
export const coos = {
  player: {
    seed: 11,
    rolling: 25,
    breath: 0.5,
    syllables: [
      { at: 0, length: 0.24, force: 0.55, hz: [318, 350, 346, 336] },
      { at: 0.25, length: 0.48, force: 1, roll: 0.75, hz: [345, 428, 416, 352] },
      { at: 0.75, length: 0.31, force: 0.7, hz: [356, 362, 340, 296] },
    ],
  },
  /** A question: two notes, the second one higher. */
  curious: {
    seed: 23,
    rolling: 29,
    breath: 0.4,
    syllables: [
      { at: 0, length: 0.22, force: 0.6, hz: [372, 398, 380] },
      { at: 0.26, length: 0.42, force: 1, roll: 0.35, hz: [392, 462, 498] },
    ],
  },
  /** A long purr that sinks, and a short note. */
  content: {
    seed: 37,
    rolling: 21,
    breath: 0.65,
    syllables: [
      { at: 0, length: 0.6, force: 1, roll: 0.95, hz: [330, 400, 390, 375, 312] },
      { at: 0.62, length: 0.22, force: 0.5, hz: [340, 302] },
    ],
  },
  /** Three quick, falling notes. */
  busy: {
    seed: 53,
    rolling: 27,
    breath: 0.45,
    syllables: [
      { at: 0, length: 0.17, force: 0.8, hz: [402, 436, 410] },
      { at: 0.2, length: 0.17, force: 0.9, hz: [384, 412, 378] },
      { at: 0.41, length: 0.36, force: 1, roll: 0.55, hz: [360, 388, 350, 306] },
    ],
  },
} satisfies Record<string, Coo>

/** Loudness in the course of a syllable. */
const swelling = [0, 1, 0.95, 0.7, 0]
/** Strength of the rolling throat in the course of a syllable. */
const rollFades = [0.6, 1, 0.65, 0.2, 0.1]

/**
 * Makes the sound of a coo. Pigeons coo with their beak shut: a dark tone from a swollen throat, with a little breath.
 * Small speakers play only its overtones.
 */
export function sing({ seed, rolling, breath, syllables }: Coo): Float32Array {
  const last = syllables[syllables.length - 1]
  const out = new Float32Array(samples(last.at + last.length + 0.03))
  for (const [number, syllable] of syllables.entries()) {
    const voice = new Float32Array(samples(syllable.length))
    const waver = lowPass(lowPass(noise(voice.length, seed + number), 30), 30)
    const air = lowPass(lowPass(noise(voice.length, seed + number + 7), 900), 900)
    let phase = 0
    for (let i = 0; i < voice.length; i++) {
      const time = i / sampleRate
      const part = i / voice.length
      // The rolling throat opens and closes: loudness and pitch dip with it.
      const throat = (syllable.roll ?? 0) * glide(rollFades, part)
      const dip = throat * (0.5 + 0.5 * Math.cos(2 * Math.PI * rolling * time))
      const hz =
        glide(syllable.hz, part) * (1 + 0.012 * Math.sin(2 * Math.PI * 6.1 * time) + 0.5 * waver[i] - 0.035 * dip)
      phase += (2 * Math.PI * hz) / sampleRate
      const tone = Math.sin(phase) + 0.35 * Math.sin(2 * phase + 0.6) + 0.18 * Math.sin(3 * phase + 1.1)
      voice[i] = syllable.force * glide(swelling, part) * (1 - 0.8 * dip) * (tone + breath * air[i])
    }
    fade(voice, 0.012, 0.03)
    const start = samples(syllable.at)
    for (let i = 0; i < voice.length; i++) out[start + i] += voice[i]
  }
  return lowPass(out, 1400)
}
