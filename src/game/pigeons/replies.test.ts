/*
 * Tests how pigeons that were hit answer the player: which text appears, how often, and when a
 * clue takes its place. The tests queue pigeons by hand, run frames on a faked clock and read the
 * texts from the mocked renderer. Chance is one number shared by all rolls. Reading the texts also
 * forgets them, so a reading covers just the time since the last.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { GameConstants } from '@/core/GameConstants'
import { getMessageList } from '@/i18n/i18n'
import type { LabelledPlaces, Place } from '@/world/labels/LabelledPlaces'
import { ClueGenerator } from '../clues/ClueGenerator'
import { startSky } from '../testSky'
import { createHtmlText, type HtmlTextEntry } from '../texts/HtmlTextRenderer'
import { Pigeon } from './Pigeon'

vi.mock('@/state/audio/AudioManager')
vi.mock('../texts/HtmlTextRenderer')

let luck = 0

beforeEach(() => {
  vi.useFakeTimers()
  // The mock outlives a test, so an implementation set by one test would reach the next.
  vi.mocked(createHtmlText).mockReset()
  Object.assign(GameConstants.PIGEON, { REPLY_PROBABILITY: 1, REJECTION_TEXT_PROBABILITY: 1 })
})
afterEach(() => {
  Object.assign(GameConstants.PIGEON, { REPLY_PROBABILITY: 0.5, REJECTION_TEXT_PROBABILITY: 0.75 })
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/** Creates pigeons that answer every hit. `luck` replaces random numbers: at 0 all that is possible happens. */
function start() {
  const { pigeons, store } = startSky()
  store.setSoulmateGridSection({ x: 40, z: 30 })
  luck = 0.5
  vi.spyOn(Math, 'random').mockImplementation(() => luck)
  const hit = (count = 1) => {
    for (let i = 0; i < count; i++) {
      const pigeon = new Pigeon(30, 30)
      pigeon.position.set(3050, 100, 3050)
      // An answer whose pigeon isn't active is thrown away when its turn comes, so this has to be
      // set by hand.
      pigeon.userData.isActive = true
      pigeons._pendingHitWork.push(pigeon)
    }
  }
  const wait = (ms: number) => {
    // The work of a frame runs before the clock moves: wait(10) is exactly one frame at the
    // present time, and wait(200) is 20 frames, the last of them at 190 ms.
    for (let time = 0; time < ms; time += 10) {
      pigeons.processPendingHitWork()
      vi.advanceTimersByTime(10)
    }
  }
  /** Texts that have been shown since the last call. */
  const said = () => {
    // Ordinary replies pass no fifth argument, and spreading undefined adds nothing, so isClue is
    // missing rather than false for them.
    const texts = vi.mocked(createHtmlText).mock.calls.map(([text, , , , options]) => ({ text, ...options }))
    // Clears the calls but keeps the implementation, which a test may have replaced.
    vi.mocked(createHtmlText).mockClear()
    return texts
  }
  return { pigeons, store, hit, wait, said }
}

test('a crowd answers one by one, and if too many wait, the oldest answers are dropped', () => {
  const { hit, wait, said } = start()
  hit(40)
  // At two pigeons a frame, all 40 are handled within 200 ms, while texts come out far more
  // slowly. In the end 2 + 12 = 14 answers are shown, and 26 are lost to the limit of the queue.
  wait(300)
  expect(said()).toHaveLength(2)
  wait(5000)
  expect(said()).toHaveLength(12)
})

test('a pigeon that has been removed does not answer', () => {
  const { pigeons, hit, wait, said } = start()
  hit(2)
  pigeons._pendingHitWork[0].userData.isActive = false
  wait(400)
  expect(said()).toHaveLength(1)
})

test('the hundredth text is a clue at the latest, and sooner after one that did not help', () => {
  const { pigeons, store, hit, wait, said } = start()
  const getClue = vi.spyOn(ClueGenerator, 'getClue').mockReturnValue({ text: 'not far.', useful: false })
  const textsUntilClue = () => {
    for (let texts = 1; ; texts++) {
      hit()
      wait(200)
      if (said().some(({ isClue }) => isClue)) return texts
    }
  }
  expect(textsUntilClue()).toBe(100)
  expect(pigeons.clueRollsSinceLastClue).toBe(4) // 5 % of the 99 texts before the clue are kept
  getClue.mockReturnValue({ text: 'go north.', useful: true, direction: 'north' })
  // The 4 rolls that were kept count towards the hundred: 4 + 96 = 100.
  expect(textsUntilClue()).toBe(96)
  expect(pigeons.clueRollsSinceLastClue).toBe(0)
  expect(store.clueDirectionFlash).toMatchObject({ direction: 'north' })
  expect(store.cluesReceived).toBe(2)
})

test('there is some time between clues, and the player may switch off clues or all other texts', () => {
  const { store, hit, wait, said } = start()
  luck = 0 // every roll is a clue
  const clues = () => said().map(({ isClue }) => isClue === true)
  hit(3)
  wait(600)
  expect(clues()).toEqual([true, false, false])
  store.hideNonClueText = true
  hit(2)
  // Both hits are used up in the first frame, 600 ms after the clue, and aren't kept for later.
  // The next hit comes 3300 ms after the clue.
  wait(2700)
  expect(clues()).toEqual([])
  hit()
  wait(10)
  expect(clues()).toEqual([true])
  store.hideNonClueText = store.cluesEnabled = false
  wait(3000)
  hit()
  wait(200)
  expect(clues()).toEqual([false])
})

test('a pigeon that gives a clue flies slowly for a while', () => {
  const { pigeons, hit, wait } = start()
  luck = 0
  hit()
  const [{ userData: state }] = pigeons._pendingHitWork
  state.targetSpeed = 20
  wait(10)
  expect(state.targetSpeed).toBe(10)
  // No frame runs here, so it is a timer that gives the speed back.
  vi.advanceTimersByTime(5000)
  expect(state.targetSpeed).toBe(20)
})

test('a player who has never flown fast is told once how to', () => {
  const { store, hit, wait, said } = start()
  store.cluesEnabled = false
  store.keyBindings = { forward: ['KeyT'] } as never
  for (let i = 0; i < 60; i++) {
    hit()
    wait(160)
  }
  // All texts are read at once, so i + 1 is the place of a text in the whole series. The hits
  // after the hint show that it isn't repeated.
  const hints = said().map(({ text }, i) => (text.startsWith('Press') ? `${i + 1}: ${text}` : ''))
  expect(hints.filter(Boolean)).toEqual(['50: Press T to fly faster'])
})

test('a pigeon remarks on the nearest place below it', () => {
  const { pigeons, store, hit, wait, said } = start()
  const tile = store.coordUtils?.tileKeyAt(3050, 3050) ?? ''
  // The place differs from the pigeon in x alone, so x is the distance: 499 still counts as near,
  // 500 doesn't.
  const place = (type: string, x: number): Place => ({ type, worldPosition: { x: 3050 + x, z: 3050 } })
  const labels = { loadedAreas: new Map([[tile, [place('river', 499)]]]), loadedLandmarks: new Map<string, Place[]>() }
  pigeons.streetLabels = labels as unknown as LabelledPlaces
  store.cluesEnabled = false
  luck = 0.1
  const hear = () => {
    hit()
    wait(200)
    return said()[0].text
  }
  expect(getMessageList('locations.type.river')).toContain(hear())
  labels.loadedLandmarks.set(tile, [place('library', 200)])
  expect(getMessageList('locations.type.library')).toContain(hear())
  labels.loadedLandmarks.clear()
  labels.loadedAreas.set(tile, [place('river', 500)])
  expect([...getMessageList('rejections.phrases'), ...getMessageList('rejections.community')]).toContain(hear())
})

test('no pigeon says what another one is saying', () => {
  const { pigeons, store, hit, wait, said } = start()
  // Without this, the mocked renderer would leave activeHtmlTexts empty, and no remark would count
  // as being said.
  vi.mocked(createHtmlText).mockImplementation((words, _pigeon, _camera, texts) => {
    texts.push({ words } as HtmlTextEntry)
    return null
  })
  const hear = (ms: number) => {
    hit()
    wait(ms)
    return said()[0].text
  }
  const tile = store.coordUtils?.tileKeyAt(3050, 3050) ?? ''
  const church: Place = { type: 'church', worldPosition: { x: 3050, z: 3050 } }
  const loadedLandmarks = new Map([[tile, [church]]])
  pigeons.streetLabels = { loadedAreas: new Map(), loadedLandmarks } as unknown as LabelledPlaces
  const [remark, ...others] = getMessageList('locations.type.church')
  // The test needs a place with a single remark, so that the second pigeon has to say something
  // else.
  expect(others).toEqual([])
  store.cluesEnabled = false
  luck = 0.1
  expect([hear(200) === remark, hear(200) === remark]).toEqual([true, false])
  pigeons.activeHtmlTexts.length = 0
  expect(hear(200)).toBe(remark)

  store.cluesEnabled = true
  luck = 0 // every roll is a clue
  vi.spyOn(ClueGenerator, 'getClue').mockReturnValue({ text: 'not far.', useful: true })
  // Elements are evaluated from left to right, so cluesReceived is read after both hits: a clue
  // that is held back isn't counted.
  expect([hear(4000) === 'not far.', hear(4000) === 'not far.', store.cluesReceived]).toEqual([true, false, 1])
  pigeons.activeHtmlTexts.length = 0
  expect(hear(200)).toBe('not far.')
})

test('after the ending, clues lead to the next date', async () => {
  const { store, hit, wait, said } = start()
  const { loadDateLandmarkPositions } = await import('@/i18n/dateLandmarks')
  await loadDateLandmarkPositions(store.currentCity)
  store.setHasFoundSoulmate(true)
  luck = 0
  hit()
  wait(10)
  expect(getMessageList('clues.postSoulmate')).toContain(said()[0].text)
  store.setDoveNudgeTarget(Object.keys(store.curatedLandmarks)[0])
  wait(3000)
  hit()
  wait(10)
  expect(said()[0]).toMatchObject({ isClue: true, subLabel: expect.stringMatching(/^\(.+\)$/) })
  expect(store.clueDirectionFlash.direction).toBeTruthy()
})
