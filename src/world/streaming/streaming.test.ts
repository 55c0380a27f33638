import { afterEach, describe, expect, it, vi } from 'vitest'
import { headingOf, isSectionKept, type StreamingProfile, sectionsToCreate } from './chooseSections'
import { FinalizeQueue, type Stage, takeNextStage } from './FinalizeQueue'

afterEach(() => vi.unstubAllGlobals())

describe('the tiles around the bird', () => {
  const desktop: StreamingProfile = { around: 1, rowsAhead: 1, rowsBehind: 1, reach: 2, strict: false }
  const phone: StreamingProfile = { ...desktop, rowsAhead: 0, strict: true }
  const weakPhone: StreamingProfile = { ...phone, rowsBehind: 0 }
  const own = { gx: 5, gz: 5 }
  /** A map with rows from north to south. `o` is created, `.` is only kept, and the bird's tile is in the middle. */
  const map = (profile: StreamingProfile, facing: { x: number; z: number }) => {
    const heading = headingOf(facing)
    const made = new Set(sectionsToCreate(own, heading, profile).map(({ gx, gz }) => `${gx},${gz}`))
    return [2, 3, 4, 5, 6, 7, 8].map((gz) =>
      [2, 3, 4, 5, 6, 7, 8]
        .map((gx) => (made.has(`${gx},${gz}`) ? 'o' : isSectionKept({ gx, gz }, own, heading, profile) ? '.' : ' '))
        .join(''),
    )
  }
  const east = { x: 1, z: 0.5 }

  it.each([
    ['a desktop flying east', desktop, east, ['', ' .....', ' .oooo', ' .oooo', ' .oooo', ' .....', '']],
    ['a desktop flying north', desktop, { x: 0, z: -1 }, ['', ' .ooo.', ' .ooo.', ' .ooo.', ' .ooo.', ' .....', '']],
    ['a desktop on the diagonal', desktop, { x: 1, z: 1 }, ['', ' .....', ' .ooo.', ' .ooo.', ' .ooo.', ' .ooo.', '']],
    ['a phone', phone, east, ['', '', '  ooo', '  ooo', '  ooo', '', '']],
    ['a weak phone flying east', weakPhone, east, ['', '', '   oo', '   oo', '   oo', '', '']],
    ['a weak phone flying west', weakPhone, { x: -1, z: 0 }, ['', '', '  oo', '  oo', '  oo', '', '']],
  ])('%s', (_device, profile, facing, rows) => {
    expect(map(profile, facing).map((row) => row.trimEnd())).toEqual(rows)
  })
})

describe('work on tiles', () => {
  const stage = (gx: number, gz: number): Stage => ({ gx, gz, start: () => {} })
  const order = (waiting: Stage[], forwardX: number) => {
    const view = { gx: 5, gz: 5, forwardX, forwardZ: 0 }
    return Array.from({ length: waiting.length }, () => takeNextStage(waiting, view)).map(({ gx, gz }) => `${gx},${gz}`)
  }

  it('begins with invisible tiles, then the nearest, then those ahead of the bird', () => {
    const stages = () => [stage(4, 5), stage(5, 6), stage(7, 5), stage(6, 5), stage(5, 5)]
    expect(order(stages(), 1)).toEqual(['5,5', '6,5', '7,5', '5,6', '4,5'])
    expect(order(stages(), 0)).toEqual(['5,5', '4,5', '5,6', '6,5', '7,5']) // looking straight down
    const seen = { ...stage(5, 5), isSeen: true }
    expect(order([seen, stage(7, 5)], 1)).toEqual(['7,5', '5,5'])
  })

  it.each([
    ['invisible', 7, false, [2, 2, 2, 1]],
    ['visible', 4, true, [1, 1, 1, 1]],
    ['many visible', 44, true, [2, 2]],
  ])('stops in each frame when the time for %s tiles is spent', async (_kind, count, isSeen, inFrames) => {
    const frames: (() => void)[] = []
    vi.stubGlobal('requestAnimationFrame', (frame: () => void) => frames.push(frame))
    let now = 0
    vi.stubGlobal('performance', { now: () => now })
    const queue = new FinalizeQueue(
      () => ({ gx: 0, gz: 0, forwardX: 0, forwardZ: 0 }),
      () => true,
    )
    let done = 0
    const work = async () => {
      await new Promise<void>((start) => queue.add({ gx: 0, gz: 0, isSeen, start }))
      now += 1.5 // the work itself, after the wait
      done++
    }
    for (let i = 0; i < count; i++) work()
    const perFrame: number[] = []
    while (frames.length) {
      const before = done
      now += 16
      expect(frames).toHaveLength(1)
      frames.pop()?.()
      await new Promise(setImmediate)
      perFrame.push(done - before)
    }
    expect(perFrame.slice(0, inFrames.length)).toEqual(inFrames)
    expect(done).toBe(count)
  })

  it('goes on in the same frame when one async function returns to another', async () => {
    const frames: (() => void)[] = []
    vi.stubGlobal('requestAnimationFrame', (frame: () => void) => frames.push(frame))
    vi.stubGlobal('performance', { now: () => 0 })
    const queue = new FinalizeQueue(
      () => ({ gx: 0, gz: 0, forwardX: 0, forwardZ: 0 }),
      () => true,
    )
    const turn = () => new Promise<void>((start) => queue.add({ gx: 0, gz: 0, start }))
    const helper = async () => {
      await turn()
      return turn()
    }
    const done = vi.fn()
    void helper().then(helper).then(done)
    frames.pop()?.()
    await new Promise(setImmediate)
    expect(done).toHaveBeenCalled()
  })
})
