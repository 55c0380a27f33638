/*
 * Checks how the depth, raise and drift of a swoop change over frames, and how far birds shrink in
 * it. The tests set the pitch, pointer or height on a fresh FlightState and step with fixed times,
 * so the expected numbers follow from the configured rates.
 */
import { describe, expect, it } from 'vitest'
import { FlightState } from './FlightState'
import { advanceSwoop, proximityScale, settleSwoop, startSwoop } from './swoop'
import { TestControls } from './testFlight'

describe('a swoop', () => {
  it('raises the city to the diving bird; pigeons and seeds come half of the way and sink back', () => {
    const flight = new FlightState()
    const swoop = startSwoop()
    flight._swoopPitch = 1
    advanceSwoop(swoop, flight, false, 0.1)
    expect(swoop.raise).toBeCloseTo(0.32 * 210)
    // In the same step the lagging part catches up with 0.22 of the raise; half of the remaining
    // 0.78 becomes drift.
    expect(swoop.drift).toBeCloseTo(0.32 * 210 * 0.78 * 0.5)
    for (let i = 0; i < 200; i++) advanceSwoop(swoop, flight, false, 0.05)
    expect(swoop.raise).toBeCloseTo(210)
    expect(swoop.drift).toBeCloseTo(0)
  })

  it('holds while the bird brakes without steering its height, then eases out to nothing', () => {
    const flight = new FlightState()
    const controls = new TestControls()
    flight.inputHandler = controls
    const swoop = { ...startSwoop(), intensity: 0.5 }
    advanceSwoop(swoop, flight, true, 0.05)
    expect(swoop.intensity).toBe(0.5)
    // A pointer beyond the dead zone ends the hold, so the depth eases towards 0: 0.5 becomes
    // 0.44.
    controls.pointer.y = -0.5
    advanceSwoop(swoop, flight, true, 0.05)
    expect(swoop.intensity).toBeCloseTo(0.5 * (1 - 0.05 * 2.4))
    for (let i = 0; i < 60; i++) advanceSwoop(swoop, flight, false, 0.05)
    // Exactly 0, since a depth below 0.005 is cut off.
    expect(swoop.intensity).toBe(0)
  })

  it('ends quickly while the briefing is shown', () => {
    const flight = new FlightState()
    const swoop = { intensity: 0.5, raise: 105, lagging: 40, drift: 30 }
    settleSwoop(swoop, flight, 0.1)
    expect(swoop.intensity).toBeCloseTo(0.5 * Math.exp(-0.63))
    expect(swoop).toMatchObject({ drift: 0, lagging: swoop.raise })
  })

  // In turn: too shallow for any effect, a height clamped to the lowest, a bird above the middle,
  // and half of the way down.
  it.each([
    [0.2, -19, 1],
    [0.9, -30, 0.5],
    [1, 5, 1],
    [1, -9.5, 0.75],
  ])('at intensity %d, with the bird at height %d, draws birds at %d of their size', (intensity, height, scale) => {
    const flight = new FlightState()
    flight._mouseHeightOffset = height
    expect(proximityScale({ ...startSwoop(), intensity }, flight)).toBeCloseTo(scale)
  })
})
