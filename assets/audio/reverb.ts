import { sampleRate } from './mp3'
import { pole } from './signal'

/** Lengths of the delay lines in samples. They have no common factors, which would make the room ring. */
const paths = [1433, 1777, 2063, 2389, 2777, 3169, 3581, 4057]

/** Lengths of the filters that scatter each sound before it enters the delay lines, in samples. */
const scatterers = [229, 353, 521, 743]

/**
 * Smears a signal in time, in place, without changing its colour (an all-pass filter). For a loop the filter is first
 * filled with its end.
 */
function scatter(signal: Float32Array, length: number, loops: boolean): void {
  const line = new Float32Array(length)
  let at = 0
  for (let i = loops ? -20 * length : 0; i < signal.length; i++) {
    const delayed = line[at]
    line[at] = signal[i < 0 ? signal.length + i : i] + 0.6 * delayed
    if (i >= 0) signal[i] = delayed - 0.6 * line[at]
    at = at + 1 === length ? 0 : at + 1
  }
}

/**
 * The echo of a room: eight delay lines feed one another, lose some high frequencies on every turn, and fade. A loop
 * goes through them twice, so that it begins in the echo of its own end.
 */
export function reverb(send: readonly Float32Array[], { half = 0.55, dullness = 3800, loops = false }) {
  const [left, right] = send
  for (const length of scatterers) {
    scatter(left, length, loops)
    scatter(right, length + 31, loops)
  }
  const wet = [new Float32Array(left.length), new Float32Array(left.length)]
  const lines = paths.map((length) => new Float32Array(length))
  const keep = paths.map((length) => 0.5 ** (length / sampleRate / half))
  const at = new Int32Array(paths.length)
  const dull = new Float64Array(paths.length)
  const ends = new Float64Array(paths.length)
  const step = pole(dullness)
  for (let pass = loops ? 0 : 1; pass < 2; pass++) {
    for (let i = 0; i < left.length; i++) {
      let sum = 0
      for (let n = 0; n < 8; n++) {
        dull[n] += step * (lines[n][at[n]] - dull[n])
        ends[n] = dull[n] * keep[n]
        sum += ends[n]
      }
      wet[0][i] = 0.5 * (ends[0] - ends[2] + ends[4] - ends[6])
      wet[1][i] = 0.5 * (ends[1] - ends[3] + ends[5] - ends[7])
      for (let n = 0; n < 8; n++) {
        // Each line gets its own end back, less a quarter of all ends. That mixes them without losing energy.
        lines[n][at[n]] = ends[n] - 0.25 * sum + (n & 1 ? right[i] : left[i]) + 1e-18
        at[n] = at[n] + 1 === paths[n] ? 0 : at[n] + 1
      }
    }
  }
  return wet
}
