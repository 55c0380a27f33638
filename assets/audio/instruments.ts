import { mulberry32 } from '@/core/prng'
import { sampleRate } from './mp3'
import { fade, hertz, highPass, lowPass, noise, ring, samples } from './signal'

export interface Instrument {
  /**
   * A note, as long as it can sound. An instrument that is `wide` has two players, `side` 0 and 1, who are never quite
   * together.
   */
  tone(midi: number, seconds: number, side: 0 | 1): Float32Array
  /** Whether a note is struck once. It then sounds the same however long it is held, and its end is only damped. */
  struck?: true
  /** Seconds until a note is silent after its end. */
  release: number
  /** Whether the instrument is heard from both sides at once. */
  wide?: true
}

/** A soft piano with felt between hammers and strings: few overtones, and the hammer just audible. */
const piano: Instrument = {
  struck: true,
  release: 0.35,
  tone(midi) {
    const hz = hertz(midi)
    const half = 1.5 * 2 ** ((60 - midi) / 20)
    const out = new Float32Array(samples(Math.min(9, half * 7)))
    const dull = 0.52 + (midi - 60) * 0.01
    for (let n = 1; n <= 14; n++) {
      const gain = (Math.exp(-dull * (n - 1)) / n ** 0.35) * (n === 7 ? 0.3 : 1)
      const partial = n * hz * Math.sqrt(1 + 0.00035 * n * n)
      // Two strings slightly out of tune: together they fade fast at first, then slowly. All overtones begin at
      // different phases.
      ring(out, partial * 0.99985, half / (1 + 0.35 * (n - 1)), gain * 0.55, 2.4 * n * n)
      ring(out, partial * 1.00022, (1.6 * half) / (1 + 0.3 * (n - 1)), gain * 0.45, 2.4 * n * n + 0.4)
    }
    const hammer = lowPass(lowPass(noise(samples(0.05), midi), 420), 420)
    for (let i = 0; i < hammer.length; i++) out[i] += 1.6 * hammer[i] * (1 - i / hammer.length) ** 2
    return fade(out, 0.006, 0.5)
  },
}

/**
 * A plucked nylon string, made with a delay line (Karplus-Strong): on every turn the string's shape loses some of its
 * overtones.
 */
const harp: Instrument = {
  struck: true,
  release: 0.5,
  tone(midi) {
    const period = sampleRate / hertz(midi)
    const out = new Float32Array(samples(Math.min(6, 4.5 * 2 ** ((60 - midi) / 24))))
    const keep = 0.5 ** (period / (sampleRate * 0.85 * 2 ** ((60 - midi) / 18)))
    const damping = 0.3 * 2 ** ((48 - midi) / 20) // share of the next sample in each one; half of it adds to the delay
    const delay = period - damping
    const whole = Math.floor(delay)
    const part = delay - whole
    // The string's shape when the finger lets go: pulled out near one end, and a little rough.
    const grain = noise(whole, midi * 31)
    const drawn = grain.map(
      (value, i) => Math.min(i / (0.16 * whole), (whole - i) / (0.84 * whole)) - 0.5 + 0.12 * value,
    )
    out.set(lowPass(drawn, 4800).map((value) => 2.4 * value))
    const at = (i: number) => (i < 0 ? 0 : out[i])
    let before = 0
    for (let i = whole; i < out.length; i++) {
      const now = (1 - part) * at(i - whole) + part * at(i - whole - 1)
      out[i] = keep * ((1 - damping) * now + damping * before)
      before = now
    }
    return fade(highPass(out, 60), 0.002, 0.4)
  },
}

/** A kalimba: tuned metal tines on a small wooden box. */
const kalimba = bar([
  [1, 0.42, 0.8],
  [2, 0.2, 0.07],
  [5.43, 0.06, 0.13],
  [9.1, 0.03, 0.04],
])

/** A celesta: steel plates struck with felt. */
const celesta = bar([
  [1, 0.75, 1.3],
  [2.003, 0.4, 0.16],
  [4.01, 0.22, 0.18],
  [6.7, 0.08, 0.06],
])

/** An instrument of bars or plates. `half`: seconds in which a tone falls to half its height. */
function bar(modes: readonly (readonly [ratio: number, half: number, gain: number])[]): Instrument {
  return {
    struck: true,
    release: 0.6,
    tone(midi) {
      const longer = 2 ** ((72 - midi) / 24)
      const out = new Float32Array(samples(Math.min(5, modes[0][1] * 8 * longer)))
      for (const [ratio, half, gain] of modes) ring(out, hertz(midi) * ratio, half * longer, gain)
      return fade(out, 0.0025, 0.2)
    },
  }
}

const bass: Instrument = {
  struck: true,
  release: 0.12,
  tone(midi) {
    const out = new Float32Array(samples(5))
    ring(out, hertz(midi), 1.3, 1.15)
    ring(out, hertz(midi) * 2, 0.8, 0.75, 0.5)
    ring(out, hertz(midi) * 3, 0.4, 0.36, 1)
    ring(out, hertz(midi) * 4, 0.25, 0.15, 2)
    return fade(out, 0.018, 0.5)
  },
}

const tableSize = 2048

/** One period of a wave, from the strengths of its overtones. */
function wave(strengths: readonly number[]): Float32Array {
  return Float32Array.from({ length: tableSize + 1 }, (_, i) =>
    strengths.reduce((sum, strength, n) => sum + strength * Math.sin((2 * Math.PI * i * (n + 1)) / tableSize), 0),
  )
}

interface Bowing {
  wave: Float32Array
  /** How many players one section has. */
  players: number
  /** How far the players are out of tune with one another, in cents. */
  spread: number
  /** Seconds until a note is at its loudest. */
  rise: number
  /** Depth of the vibrato in cents. It sets in after the beginning of a note. */
  vibrato: number
  breath?: number
}

/** An instrument that is bowed or blown, and sounds as long as a note is held. */
function sustained(
  { wave, players, spread, rise, vibrato, breath = 0 }: Bowing,
  release: number,
  wide?: true,
): Instrument {
  return {
    release,
    wide,
    tone(midi, seconds, side) {
      const out = new Float32Array(samples(seconds + release))
      const random = mulberry32(midi * 97 + side * 13 + 5)
      for (let player = 0; player < players; player++) {
        const cents = players === 1 ? 0 : spread * ((2 * (player + 0.5 * random())) / players - 1)
        const step = (hertz(midi + cents / 100) * tableSize) / sampleRate
        const sway = (2 * Math.PI * (4.6 + random())) / sampleRate
        const depth = vibrato / 1731 // cents as a share of the pitch
        let phase = random() * tableSize
        let swaying = step
        for (let i = 0; i < out.length; i++) {
          if (i % 64 === 0) {
            const settled = Math.min(1, i / sampleRate / 0.9)
            swaying = step * (1 + depth * settled * settled * Math.sin(sway * i + player))
          }
          phase += swaying
          if (phase >= tableSize) phase -= tableSize
          const whole = phase | 0
          out[i] += wave[whole] + (phase - whole) * (wave[whole + 1] - wave[whole])
        }
      }
      for (let i = 0; i < out.length; i++) out[i] /= players ** 0.7
      if (breath) {
        const air = highPass(lowPass(noise(out.length, midi + side), 2200), 700)
        for (let i = 0; i < out.length; i++) out[i] += breath * air[i]
      }
      return fade(out, Math.min(rise, seconds * 0.7), release)
    },
  }
}

const softSaw = Array.from({ length: 20 }, (_, n) => 1 / (n + 1) ** 1.65)

/** A soft, wide synthesizer sound. */
const pad = sustained(
  { wave: wave(softSaw.map((strength) => 1.3 * strength)), players: 3, spread: 9, rise: 1.3, vibrato: 3 },
  1.6,
  true,
)

const strings = sustained(
  {
    wave: wave(softSaw.map((strength, n) => strength * (n < 5 ? 1.3 ** n : 1.8))),
    players: 4,
    spread: 8,
    rise: 0.28,
    vibrato: 11,
  },
  0.5,
  true,
)

const flute = sustained(
  { wave: wave([1, 0.28, 0.12, 0.03]), players: 1, spread: 0, rise: 0.09, vibrato: 13, breath: 0.14 },
  0.16,
)

/**
 * Sounds made of noise, by their note in `rhythm`: seconds, band of the noise in hertz, and where it is loudest, 0 to
 * 1.
 */
const brushes: Record<number, readonly [length: number, low: number, high: number, peak: number]> = {
  42: [0.09, 9000, 4200, 0.25],
  46: [0.42, 5200, 1400, 0.3],
  47: [0.13, 1300, 260, 0.4],
}

/**
 * Percussion. The note chooses the sound: 36 a soft drum, 37 a knock on wood, 42 a shaker, 46 a brush, 47 a wing beat.
 */
const rhythm: Instrument = {
  struck: true,
  release: 0.2,
  tone(midi) {
    if (midi === 36) {
      const out = new Float32Array(samples(0.4))
      let phase = 0
      for (let i = 0; i < out.length; i++) {
        const time = i / sampleRate
        phase += (2 * Math.PI * (52 + 48 * Math.exp(-time * 38))) / sampleRate
        out[i] = 3 * Math.sin(phase) * Math.exp(-time * 13)
      }
      return fade(out, 0.004, 0.05)
    }
    if (midi === 37) {
      const out = new Float32Array(samples(0.2))
      ring(out, 830, 0.018, 1.6)
      ring(out, 1270, 0.012, 0.9)
      return fade(out, 0.001, 0.05)
    }
    const [length, low, high, peak] = brushes[midi]
    const out = highPass(lowPass(noise(samples(length), midi), low), high)
    for (let i = 0; i < out.length; i++) {
      const part = i / out.length
      out[i] *= 2.4 * (part < peak ? part / peak : ((1 - part) / (1 - peak)) ** 2)
    }
    return out
  },
}

export const instruments = { piano, harp, kalimba, celesta, bass, pad, strings, flute, rhythm }
