import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import english from '@/i18n/locales/en.json'
import { readMarkup, tutorialLine } from './tutorialLines'
import { useTutorialRun } from './useTutorialRun'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function begin({ hasMap = true } = {}) {
  const isActive = ref(true)
  const isPaused = ref(false)
  const told: (number | 'complete')[] = []
  const scope = effectScope()
  const run = scope.run(() =>
    useTutorialRun({
      isActive: () => isActive.value,
      isPaused: () => isPaused.value,
      hasMap: () => hasMap,
      onStep: (step) => told.push(step),
      onComplete: () => told.push('complete'),
    }),
  )
  if (!run) throw new Error('no run')
  const set = async (flag: typeof isActive, value: boolean) => {
    flag.value = value
    await nextTick()
  }
  return {
    ...run,
    told,
    pause: (on: boolean) => set(isPaused, on),
    activate: (on: boolean) => set(isActive, on),
    end: () => scope.stop(),
  }
}

/** Flies and coos all the time, until the tutorial has reached this step. */
function learnTo(run: ReturnType<typeof begin>, step: number) {
  while (run.currentStep.value < step || !run.showText.value) {
    vi.advanceTimersByTime(50)
    run.playerMoved()
    run.playerCooed()
  }
}

test('leads a quick player through all steps in 37.6 seconds, and without a map past that step', () => {
  const run = begin()
  const from = performance.now()
  learnTo(run, 8)
  vi.advanceTimersByTime(4400)
  expect(run.told).toEqual([1, 2, 3, 4, 5, 6, 7, 8, -1, 'complete'])
  expect((performance.now() - from) / 1000).toBeCloseTo(37.6, 0)

  const short = begin({ hasMap: false })
  learnTo(short, 8)
  expect(short.told).toEqual([1, 2, 3, 4, 5, 6, 8])
})

test('waits until the player flies and coos, and shows each line long enough to be read', () => {
  const run = begin()
  vi.advanceTimersByTime(1000)
  run.playerMoved()
  vi.advanceTimersByTime(60_000)
  expect(run.currentStep.value).toBe(0)
  run.playerMoved()
  vi.advanceTimersByTime(400 + 500)
  run.playerCooed()
  vi.advanceTimersByTime(1499)
  expect(run.showText.value).toBe(true)
  vi.advanceTimersByTime(1 + 400)
  expect(run.currentStep.value).toBe(2)
})

test('holds a step for as long as the game is paused, also when the step begins in the pause', async () => {
  const run = begin()
  learnTo(run, 4)
  vi.advanceTimersByTime(1500)
  for (let round = 0; round < 2; round++) {
    await run.pause(true)
    vi.advanceTimersByTime(10_000)
    await run.pause(false)
    vi.advanceTimersByTime(2249)
  }
  expect(run.showText.value).toBe(true)
  vi.advanceTimersByTime(2)
  expect(run.showText.value).toBe(false)
  await run.pause(true)
  vi.advanceTimersByTime(20_000)
  expect(run.currentStep.value).toBe(5)
  await run.pause(false)
  vi.advanceTimersByTime(4400)
  expect(run.currentStep.value).toBe(6)
})

test('a run that is broken off says so, and a new one starts at the first step', async () => {
  const run = begin()
  learnTo(run, 4)
  await run.activate(false)
  vi.advanceTimersByTime(60_000)
  expect(run.told).toEqual([1, 2, 3, 4, -1])
  expect(run.showText.value).toBe(false)
  await run.activate(true)
  vi.advanceTimersByTime(10_000)
  expect(run.currentStep.value).toBe(0)
  expect(run.showText.value).toBe(true)
  run.end()
  expect(vi.getTimerCount()).toBe(0)
})

test('every line has its texts', () => {
  for (let step = 0; step < 9; step++) {
    for (const device of ['phone', 'controller', 'keyboard'] as const) {
      for (const fragment of [...tutorialLine(step, device, true), ...tutorialLine(step, device, false)]) {
        const text = typeof fragment === 'string' ? fragment : 'text' in fragment && fragment.text
        if (text) expect(english.tutorial).toHaveProperty(text)
      }
    }
  }
})

test('reads the tags for underlines and line breaks, and takes all others for text', () => {
  expect(readMarkup('<u>Find it</u> now<br>on <img src=x onerror=alert(1)>')).toEqual([
    [
      { text: 'Find it', isUnderlined: true },
      { text: ' now', isUnderlined: false },
    ],
    [{ text: 'on <img src=x onerror=alert(1)>', isUnderlined: false }],
  ])
})
