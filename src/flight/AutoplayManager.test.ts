/*
 * Checks what the autopilot decides, through the input it returns and the course in its state. The
 * birds never move by themselves, and time passes only when a test advances the faked clock.
 * Random choices stay random, so the tests ask for limits that hold for every draw.
 */
import { Object3D, Vector3 } from 'three'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { AutoplayManager } from './AutoplayManager'

const BOUNDS = { min_x: -1000, max_x: 1000, min_z: -1000, max_z: 1000 }

function birdAt(x: number, z: number, heading: number): Object3D {
  const bird = new Object3D()
  bird.position.set(x, 100, z)
  bird.rotation.y = heading
  return bird
}

describe('the autopilot', () => {
  const autopilot = new AutoplayManager()
  beforeEach(() => {
    vi.useFakeTimers({ toFake: ['performance'] })
    autopilot.enable()
    // Patterns and coos wait for a time later than 0, so the clock must have left it.
    vi.advanceTimersByTime(10)
  })
  afterEach(() => vi.useRealTimers())

  it('does nothing when it is off or has no bird', () => {
    expect(autopilot.update(null)).toMatchObject({ movingForward: false, altitudeY: 0 })
    autopilot.disable()
    expect(autopilot.update(birdAt(0, 0, 0))).toMatchObject({ movingForward: false, rotatingLeft: false })
  })

  // At 950 the edge is 50 units away, within the margin of 100. The course turns by a third of π;
  // in the corner the x edge is checked first and decides the side.
  it.each([
    ['the low x edge', -950, 0, -Math.PI / 2, -Math.PI / 6],
    ['the high x edge', 950, 0, Math.PI / 2, Math.PI / 6],
    ['the high z edge, a little to the east', 0, 950, 0.2, 0.2 + Math.PI / 3],
    ['the low z edge, a little to the east', 0, -950, Math.PI - 0.2, Math.PI - 0.2 - Math.PI / 3],
    ['a corner', -950, -950, -Math.PI * 0.75, -Math.PI * 0.75 + Math.PI / 3],
  ])('turns away from %s', (_, x, z, heading, course) => {
    autopilot.update(birdAt(x, z, heading), [], BOUNDS)
    expect(autopilot.state.wanderDirection).toBeCloseTo(course)
  })

  it('leaves a bird alone that already flies away from the edge', () => {
    const { wanderDirection } = autopilot.state
    autopilot.update(birdAt(-950, 0, Math.PI / 2), [], BOUNDS)
    expect(autopilot.state.wanderDirection).toBe(wanderDirection)
  })

  it('follows a new clue for 30 s, but not the one that was there before', () => {
    autopilot.observeClueFlash({ direction: 'east', seq: 4 })
    expect(autopilot.state.clueHeading).toBeNull()
    autopilot.observeClueFlash({ direction: 'north', seq: 5 })
    const bird = birdAt(0, 0, 0)
    for (let second = 0; second < 29; second++) {
      vi.advanceTimersByTime(1000)
      autopilot.update(bird)
      // North is π. The clue's heading strays by up to π/12, and each later turn by π/24 from that
      // heading, so errors don't add up.
      expect(Math.abs(autopilot.state.wanderDirection - Math.PI)).toBeLessThanOrEqual(Math.PI / 12 + Math.PI / 24)
    }
    // At 35 s the clue has run out, and the last turn is over 4 s old, the longest wait, so this
    // update must drop it.
    vi.advanceTimersByTime(6000)
    autopilot.update(bird)
    expect(autopilot.state.clueHeading).toBeNull()
  })

  it('coos among pigeons every few seconds, unless it is silent', () => {
    const bird = birdAt(0, 0, 0)
    const company = [{ position: new Vector3(0, 100, 79) }, {}]
    const coosInAMinute = () => {
      let coos = 0
      for (let frame = 0; frame < 600; frame++) {
        vi.advanceTimersByTime(100)
        if (autopilot.update(bird, company).pressingSpace) coos++
      }
      return coos
    }
    const coos = coosInAMinute()
    // Waits last 2.5 to 5.5 s, and the first coo comes at once.
    expect(coos).toBeGreaterThanOrEqual(10)
    expect(coos).toBeLessThanOrEqual(25)
    autopilot.enableSilent()
    expect(coosInAMinute()).toBe(0)
  })
})
