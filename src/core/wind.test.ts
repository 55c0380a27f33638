/*
 * Checks the wind against fixed numbers, so that a change to the order of its random draws shows
 * up. One helper builds a wind that `update` moves step by step, the other jumps to a time through
 * `syncToSession`; equal seeds and times must give equal winds.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { WindSystem } from './wind'

/** Returns a single-player wind with this seed, whose clock only `update` moves. */
function localWind(seed: number): WindSystem {
  const wind = new WindSystem()
  // The constructor has already drawn a seed, so this value is left for the draw in `resetLocal`.
  vi.spyOn(Math, 'random').mockReturnValueOnce(seed / 2147483647)
  wind.resetLocal()
  return wind
}

function replay(seed: number, elapsed: number): WindSystem {
  const wind = new WindSystem()
  wind.syncToSession(seed, elapsed)
  return wind
}

describe('the wind', () => {
  beforeEach(() => {
    vi.useFakeTimers({ toFake: ['performance'] })
  })
  afterEach(() => {
    vi.useRealTimers()
    vi.restoreAllMocks()
  })

  it('starts, gusts and turns as its seed says', () => {
    const wind = replay(1, 0)
    expect([wind.windAngle, wind.windStrength, wind.changeInterval].map((n) => n.toFixed(5))).toEqual([
      '3.22874',
      '0.47030',
      '24.21039',
    ])

    // Events run at whole quarter seconds: at 5.99 s the last step was 5.75.
    const beforeGust = replay(1, 5.99)
    expect(beforeGust.isGusting).toBe(false)
    const gusty = replay(1, 6)
    expect(gusty.isGusting).toBe(true)
    expect(gusty.gustDuration).toBeCloseTo(2.70318, 5)

    // The interval of 24.21 s ends at the step at 24.25, so the change has eased for one second:
    // about 39% of the way from 3.229 to 2.475 is 2.932.
    const turned = replay(1, 25.25)
    expect(turned.targetWindAngle).toBeCloseTo(2.4753887, 6)
    expect(turned.targetWindStrength).toBeCloseTo(0.810999, 6)
    expect(turned.windAngle).toBeCloseTo(2.9323199, 6)
    expect(turned.windStrength).toBeCloseTo(0.6043525, 6)
  })

  it('pushes from behind and holds back from ahead', () => {
    const wind = replay(1, 60)
    expect(wind.windAngle).toBeCloseTo(0.5553666, 6)
    expect(wind.getWindInfo()).toMatchObject({ direction: 'NE', isGusting: false })
    expect(wind.calculateWindEffect(wind.windAngle)).toBeCloseTo(12.7277, 4)
    expect(wind.calculateWindEffect(wind.windAngle + Math.PI)).toBeCloseTo(-7.6366, 4)
    expect(wind.getHeadwindIntensity(wind.windAngle)).toBe(0)
    expect(wind.calculateWindEffect(wind.windAngle + Math.PI / 2)).toBeCloseTo(0, 9)
  })

  it('is the same at every frame rate and for players who join later', () => {
    const joined = replay(77, 60)
    // These steps are exact binary fractions, so their sums reach 60 without rounding and `toBe`
    // can hold.
    for (const dt of [1 / 64, 1 / 16, 0.25]) {
      const wind = localWind(77)
      for (let time = 0; time < 60; time += dt) wind.update(dt)
      expect(wind.windAngle).toBe(joined.windAngle)
      expect(wind.getEffectiveStrength()).toBe(joined.getEffectiveStrength())
    }
  })

  // Seeds keep their low 31 bits, and 0 becomes 1: 2 ** 31 leaves 0, -1 leaves 2147483647.
  it.each([
    [0, -5, 1, 0],
    [2 ** 31, Number.NaN, 1, 0],
    [-1, 100_000, 2147483647, 86_400],
  ])('takes seed %d at %d s for %d at %d s', (seed, elapsed, usedSeed, usedElapsed) => {
    const wind = replay(seed, elapsed)
    expect(wind.seedValue).toBe(usedSeed)
    expect(wind.getElapsed()).toBeCloseTo(usedElapsed, 6)
  })

  it('follows real time once it is shared, until a single-player game starts', () => {
    const wind = localWind(5)
    wind.update(3)
    vi.advanceTimersByTime(1000)
    expect(wind.getElapsed()).toBe(3)
    // The clock goes on from 3 s, without the second that passed before.
    wind.enableRealtimeSync()
    vi.advanceTimersByTime(2000)
    expect(wind.getElapsed()).toBeCloseTo(5)
    wind.resetLocal()
    vi.advanceTimersByTime(2000)
    expect(wind.getElapsed()).toBe(0)
  })
})
