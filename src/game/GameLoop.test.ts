/*
 * Steps the game loop by hand: a fake requestAnimationFrame keeps the callback, and later frames
 * run when a test calls for them. Stubs write their names into one shared list, which the tests
 * check for order or count. Since start() runs a frame itself, the first one a test asks for is
 * the loop's second.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { mountGame, stubWorld } from './testGame'

vi.mock('@/state/audio/AudioManager')

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/** Mounts a game in an empty world that records the order of the calls it gets. */
function openEmptyWorld() {
  const calls: string[] = []
  const note = (name: string) => () => void calls.push(name)
  let frame = () => {}
  const screen = mountGame()
  vi.stubGlobal('requestAnimationFrame', (next: () => void) => {
    frame = next
    return 1
  })
  const { game } = screen
  Object.assign(game.flight, { update: note('bird'), updateCamera: note('camera'), updateTrail: note('trail') })
  Object.assign(game.controls, { update: note('input') })
  game.world = stubWorld({
    scene: {},
    camera: {},
    cityGrid: { updateShaderTime: note('city') },
    playerManager: { playerObject: null, updateAnimations: note('wings'), getWindInfo: () => null },
    activeHtmlTexts: [],
    postProcessingManager: { render: note('picture') },
  })
  // At opacity 1 without an intro renderer the loop wouldn't draw.
  game.view.sceneFadeOpacity = 0
  return {
    ...screen,
    /** Runs some frames and returns the calls that they made. */
    run(frames: number) {
      // Drops what the frame inside start() recorded.
      calls.length = 0
      for (let i = 0; i < frames; i++) frame()
      return calls.splice(0)
    },
  }
}

const countOf = (calls: string[], wanted: string) => calls.filter((call) => call === wanted).length

test('a frame updates its parts in a fixed order, and a paused game only input, trail and picture', () => {
  const { game, run } = openEmptyWorld()
  game.store.unpauseGame()
  game.loop.start()
  expect(run(1)).toEqual(['input', 'bird', 'camera', 'wings', 'city', 'trail', 'picture'])
  game.store.pauseGame()
  // The trail moves in even frames: of frames 3 and 4 only the latter has it.
  expect(run(2)).toEqual(['input', 'picture', 'input', 'trail', 'picture'])
})

test('a phone draws one paused frame in thirty, starting with the first of each pause', () => {
  const { game, run } = openEmptyWorld()
  game.loop.on.enablePausedRenderSkip = true
  game.store.unpauseGame()
  game.loop.start()
  game.store.pauseGame()
  // Paused frames 1 and 31 are drawn, and 61 is the next.
  expect(countOf(run(60), 'picture')).toBe(2)
  expect(run(1)).toContain('picture')
  game.store.unpauseGame()
  // A running frame sets the count of paused frames back to 0; without it the next would be number
  // 62 and stay undrawn.
  run(1)
  game.store.pauseGame()
  expect(run(1)).toContain('picture')
})

test('without a graphics context only the picture stops, and an error ends only its frame', () => {
  const { game, run } = openEmptyWorld()
  game.store.unpauseGame()
  game.loop.start()
  game.loop.contextLost = true
  const calls = run(10)
  expect(countOf(calls, 'bird')).toBe(10)
  expect(calls).not.toContain('picture')

  const { update } = game.flight
  game.flight.update = () => {
    throw new Error('a bad frame')
  }
  expect(() => run(1)).toThrow('a bad frame')
  game.flight.update = update
  // The failed frame had requested its successor before the error, so the stub already holds it.
  expect(run(1)).toContain('bird')
  game.loop.stop()
  // The stub still calls the old callback, which returns at once because isRunning is false.
  expect(run(1)).toEqual([])
})
