import { type Channels, sampleRate } from './mp3'
import { noise, pole, samples } from './signal'

const length = samples(26)

/**
 * Strength of gusts at a point of the loop, about -1 to 1: the sum of slow waves, each of which fits into the loop a
 * whole number of times.
 */
const gust = (part: number, turns: readonly number[], shift: number) =>
  turns.reduce((sum, turn, i) => sum + Math.sin(2 * Math.PI * (turn * part + 0.37 * i + shift)) / (i + 1), 0) / 2

/**
 * The sound of air around a gliding bird: a low rush that swells and fades, and a thin hiss over the feathers. Left and
 * right differ. The filters go through the loop twice, so that they are in the same state at its beginning as at its
 * end.
 */
export function windBed(): Channels {
  return [0, 1].map((side) => {
    const air = noise(length, 900 + side)
    const out = new Float32Array(length)
    let low = 0
    let lower = 0
    let band = 0
    let rush = 0
    let hiss = 0
    let soft = 0
    let hum = 0
    for (let round = 0; round < 2; round++) {
      for (let i = 0; i < length; i++) {
        const part = i / length
        const open = gust(part, [2, 3, 7], side * 0.06)
        // A resonant filter (Chamberlin's). Its pitch rises with the gust.
        const step = 2 * Math.sin((Math.PI * 330 * 2 ** (0.55 * open)) / sampleRate)
        low += step * band
        band += step * (air[i] - low - 0.9 * band)
        lower += rumble * (low - lower)
        hiss += bright * (air[i] - hiss)
        soft += bright * (hiss - soft)
        hum += dark * (soft - hum)
        const feathers = 0.045 * (1 + 0.6 * gust(part, [3, 5, 11], 0.3 + side * 0.1))
        rush += muffled * (0.55 * band + 0.7 * (low - lower) - rush)
        out[i] = (0.75 + 0.25 * open) * rush + feathers * (soft - hum)
      }
    }
    return out
  })
}

const rumble = pole(70)
const muffled = pole(700)
const bright = pole(2600)
const dark = pole(1100)
