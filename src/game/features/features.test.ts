/*
 * Tests the features of a mounted game together, through its store, its view and the shared event
 * bus. Time is vitest's fake clock, so delays pass only when a test advances it. `play` brings a
 * game into flight, and tests that mount several games end each one before the next.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { cityConfigs } from '@/core/cities'
import { quietPlaces } from '@/core/cities/quietPlaces'
import { gameEvents } from '@/core/EventBus'
import { mountGame, stubWorld } from '../testGame'

// Vitest moves this call above the imports, so modules that import the audio manager get the mock.
vi.mock('@/state/audio/AudioManager')

// The event bus and the globals outlive a test, so they are reset here to keep one test from
// affecting the next.
afterEach(() => {
  gameEvents.clear()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/** Mounts a game in flight, with the pointer locked. */
function play(...parts: Parameters<typeof mountGame>) {
  const screen = mountGame(...parts)
  screen.game.entry.enterPlay()
  // Gets past the first moments of play, in which a lost focus does not pause the game yet.
  vi.advanceTimersByTime(5000)
  return screen
}

test('one press of Escape pauses once, whether the browser frees the pointer before or after the key', () => {
  // If key and pointer each toggled the pause, the second would undo the first and the game would
  // run on.
  for (const order of ['pointer first', 'key first']) {
    const { game, lockPointer, end } = play()
    const free = () => lockPointer(null)
    const press = game.pause.toggle
    for (const step of order === 'pointer first' ? [free, press] : [press, free]) step()
    expect(game.store.isPaused, order).toBe(true)
    // After this delay a press counts as a new one and resumes the game.
    vi.advanceTimersByTime(600)
    press()
    expect(game.store.isPaused, order).toBe(false)
    end()
  }
})

test('one press of Escape closes the postcard, whether the page, the browser or both hear of the key', () => {
  // The game must not be paused afterwards either: in the last two cases the second signal belongs
  // to the press that has already closed the postcard.
  for (const order of ['key', 'pointer', 'key, pointer', 'pointer, key']) {
    const { game, lockPointer, end } = play()
    game.dove.showPostcardCelebration()
    for (const step of order.split(', ')) step === 'key' ? game.pause.toggle() : lockPointer(null)
    expect([game.view.showPostcard, game.store.isPaused], order).toEqual([false, false])
    end()
  }
  const { game, page, lockPointer } = play()
  game.dove.showPostcardCelebration()
  page.hasFocus = () => false // the player has gone to another window
  lockPointer(null)
  expect(game.view.showPostcard).toBe(true)
})

test('keys pressed at the intro map do not steer the bird', () => {
  const { game } = mountGame()
  game.view.showInstructions = false // as at the end of the briefing
  expect(game.controls.gameState.showInstructions).toBe(true)
  game.entry.enterPlay()
  expect(game.controls.gameState.showInstructions).toBe(false)
})

test('the HUD does not fade right after a pause', () => {
  const { game } = play()
  game.pause.pause()
  vi.advanceTimersByTime(4000)
  game.pause.resume()
  // Six seconds have passed since the pause began, but only two since play resumed. The HUD stays
  // if the time in the pause does not count as idle.
  vi.advanceTimersByTime(2000)
  expect(game.view.uiIdleHidden).toBe(false)
})

test('a manual save returns whether it has worked, and shows the player an error', async () => {
  const { game } = play()
  const alert = vi.fn()
  vi.stubGlobal('alert', alert)
  // The first save succeeds and the second fails, which gives true and then false, with a single
  // alert.
  const saveGame = vi.fn().mockResolvedValueOnce({}).mockRejectedValueOnce(new Error('Full'))
  Object.assign(game.store, { saveGame })
  const silence = vi.spyOn(console, 'error').mockImplementation(() => {})
  expect([await game.saves.save(), await game.saves.save()]).toEqual([true, false])
  expect(alert.mock.calls).toEqual([['Full']])
  silence.mockRestore()
})

test('a game is saved automatically a second after the last change of section, and with every 100 points', () => {
  const { game } = play()
  const saveAutosave = vi.fn(async () => null)
  Object.assign(game.store, { saveAutosave })
  const cross = () => gameEvents.emit('gridSectionChanged', { x: 0, z: 0 })
  const score = (points: number) => {
    game.store.setCurrentScore(points)
    gameEvents.emit('scoreChanged', { score: points, delta: 1 })
  }

  // Each crossing has to restart the delay. The loop ends 1200 ms after the first crossing but
  // only 400 ms after the last, so nothing may be saved yet.
  for (let i = 0; i < 3; i++) {
    cross()
    vi.advanceTimersByTime(400)
  }
  expect(saveAutosave).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1000)
  expect(saveAutosave).toHaveBeenCalledTimes(1)

  // Only 100 and 200 reach a new hundred, which adds two saves to the one before.
  for (const points of [99, 100, 199, 200]) score(points)
  expect(saveAutosave).toHaveBeenCalledTimes(3)

  // Once the game is over, neither a crossing nor a score may save.
  game.view.showGameOver = true
  cross()
  score(900)
  vi.advanceTimersByTime(5000)
  expect(saveAutosave).toHaveBeenCalledTimes(3)
})

test('with the autopilot on and its coo off the flight is calm, until the player coos', () => {
  const { game } = play()
  const { autopilot, view } = game
  autopilot.toggle(true)
  expect(view).toMatchObject({ isAutoplayEnabled: true, isAutoCooEnabled: true, gamificationHidden: false })
  autopilot.setAutoCoo(false)
  expect(view.gamificationHidden).toBe(true)
  expect(autopilot.manager.silentMode).toBe(true)
  // The player's own coo ends the calm although the autopilot is still on.
  autopilot.noteOwnCoo()
  expect(view.gamificationHidden).toBe(false)
  autopilot.toggle(false)
  expect(view).toMatchObject({ isAutoplayEnabled: false, isAutoCooEnabled: false, calmEngaged: false })
})

test('a lost focus pauses the game, unless play has just begun', () => {
  const { game, view, end } = mountGame()
  const blur = () => view.dispatchEvent(new Event('blur'))
  game.entry.enterPlay()
  vi.advanceTimersByTime(1000)
  blur()
  expect(game.store.isPaused).toBe(false)
  vi.advanceTimersByTime(1000)
  blur()
  expect(game.store.isPaused).toBe(true)
  game.pause.resume()
  // After the game has ended, a blur must no longer reach it, so the store stays unpaused.
  end()
  blur()
  expect(game.store.isPaused).toBe(false)
})

test('a discovery is shown once, on one of at most three cards that disappear by themselves', () => {
  const { game } = play()
  const discover = (name: string) => game.discoveries.applyLandmarkDiscovery({ name }, null, false)
  const shown = () => game.view.activeLandmarks.map(({ name }) => name)
  // The repeated Dome adds no second card. Clock later makes a fourth, and Dome, the oldest, gives
  // way.
  for (const name of ['Dome', 'Dome', 'Tower', 'Bridge']) discover(name)
  expect(shown()).toEqual(['Dome', 'Tower', 'Bridge'])
  vi.advanceTimersByTime(1000)
  discover('Clock')
  expect(shown()).toEqual(['Tower', 'Bridge', 'Clock'])
})

test('the dove proposes landmarks until all have been seen; then the city sends one postcard', () => {
  const { game } = play()
  const { store, view, dove } = game
  const saveAutosave = vi.fn(async () => null)
  Object.assign(store, { saveAutosave })
  const world = stubWorld({ playerManager: { playerObject: null }, soulmateDove: undefined })
  // Advances the dove in steps of half a second, as the game's frames would: `pass(7.5)` makes 15
  // updates.
  const pass = (seconds: number) => {
    for (let t = 0; t < seconds; t += 0.5) dove.update(world, 0.5)
  }
  const discover = (key: string) => game.discoveries.applyLandmarkDiscovery({ name: key, osmRef: key }, null, false)
  // All landmarks but two are discovered up front: `others[0]`, which the dove already wishes for,
  // and `last`, which it can only propose next.
  const [last, ...others] = Object.keys(store.curatedLandmarks)
  for (const key of others.slice(1)) discover(key)
  store.setDoveNudgeTarget(others[0]) // a wish of the dove from a loaded game
  dove.startDoveNudges()
  // The loaded wish is voiced after more than 7.5 seconds and by 8.5 at the latest.
  pass(7.5)
  expect(view.doveText).toBe('')
  pass(1)
  expect([store.doveNudgeTarget, view.doveText.includes(dove.nameOf(view.datePlanned))]).toEqual([others[0], true])

  discover(others[0])
  expect([store.doveNudgeTarget, view.datePlanned, view.dateFound !== '']).toEqual([null, '', true])
  pass(15.5)
  expect(store.doveNudgeTarget).toBe(last)
  // The last landmark completes the date at once, but the postcard follows only after a delay.
  discover(last)
  expect([store.dateCompleted, view.showPostcard]).toEqual([true, false])
  pass(3.5)
  expect(view.showPostcard).toBe(true)
  // Escape closes the postcard without pausing, and the minute after it must not bring a second
  // one.
  game.pause.toggle()
  expect([view.showPostcard, store.isPaused]).toEqual([false, false])
  pass(60)
  expect([view.showPostcard, view.datePlanned, view.dateFound]).toEqual([false, '', ''])
})

test('the discovery of a memorial is not celebrated', () => {
  const { game } = play()
  const { store, view, dove, discoveries } = game
  const landmarks = new Set(Object.values(cityConfigs).flatMap((city) => Object.keys(city.landmarks)))
  // Each quiet place has to be a landmark of some city, so a mistyped key fails here instead of
  // silently matching nothing.
  expect([...quietPlaces].filter((key) => !landmarks.has(key))).toEqual([])
  // Makes the landmark the dove's target first, then tells whether its discovery made the dove
  // speak and whether it raised the count of celebrations.
  const visit = (key: string) => {
    const before = view.celebrations
    store.setDoveNudgeTarget(key)
    discoveries.applyLandmarkDiscovery({ name: key, osmRef: key }, null, true)
    return [view.doveText !== '', view.celebrations > before]
  }
  dove.startDoveNudges()
  expect(visit('way/5013364')).toEqual([true, true])
  expect(visit([...quietPlaces][0])).toEqual([false, false])
})
