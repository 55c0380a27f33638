/*
 * Feeds made-up frame lengths to the monitor until it answers or the time is up, so no real clock
 * is involved.
 */
import { expect, test } from 'vitest'
import { FrameRateMonitor } from './FrameRateMonitor'

/** Whether frames of these lengths in turn, in seconds, are slow; null without a result within a minute. */
function judge(...lengths: number[]) {
  const monitor = new FrameRateMonitor()
  monitor.reset()
  for (let time = 0, i = 0; time < 60; i++) {
    const dt = lengths[i % lengths.length]
    const rate = monitor.add(dt)
    if (rate) return rate.isSlow
    time += Math.max(dt, 0.001)
  }
  return null
}

test('a phone is slow below 45 frames a second, or with too many long frames', () => {
  expect(judge(1 / 60)).toBe(false)
  expect(judge(1 / 46)).toBe(false)
  expect(judge(1 / 44)).toBe(true)
  // Passes on the average, but one frame in three exceeds 1/30 s, and a share of 0.33 is over the
  // limit of 0.28.
  const jerky = [0.04, 0.013, 0.013] // 45.5 frames a second
  expect(judge(...jerky)).toBe(true)
  expect(judge(0.3, Number.NaN, 0)).toBe(null)
})

test('frames at the start and after the first result are not counted', () => {
  const monitor = new FrameRateMonitor()
  monitor.reset()
  for (let time = 0; time < 2.9; time += 0.2) expect(monitor.add(0.2)).toBe(null)
  let answers = 0
  // 5000 frames last 83 s, several windows of 12 s, yet the first result turns the monitor off.
  for (let i = 0; i < 5000; i++) if (monitor.add(1 / 60)?.isSlow === false) answers++
  expect(answers).toBe(1)
})
