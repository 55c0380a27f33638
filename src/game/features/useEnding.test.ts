/*
 * Tests how a search ends: alone, with clues off or on autopilot, in a shared search, and when
 * players look for one another. Each test mounts a game whose models never finish loading, so the
 * only world is the partial one that a test passes in. Endings are triggered by direct calls or by
 * events on `gameEvents`, and checked through the view, the store, the autosave spy and the list
 * of earned achievements.
 */
import 'fake-indexeddb/auto'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { appBus } from '@/core/appBus'
import { gameEvents } from '@/core/EventBus'
import { mountGame } from '../testGame'

vi.mock('@/state/audio/AudioManager')
// The promise never settles, so the building of a world stays suspended and cannot interfere with
// a test.
vi.mock('../loadModels', () => ({ loadModels: () => new Promise(() => {}) })) // no world is built
vi.mock('../ending/snapshot', () => ({ captureSnapshot: async () => null }))

const earned: string[] = []

// The array is emptied, not replaced, because it is shared with the tests. The listener has to be
// added each time, as `afterEach` clears the bus.
beforeEach(() => {
  earned.length = 0
  appBus.on('achievementUnlocked', (id) => earned.push(id))
})
afterEach(() => {
  // Listeners of a finished test's game would otherwise react to the events of the next one.
  appBus.all.clear()
  gameEvents.clear()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/**
 * Mounts a game and enters play. The spy replaces `saveAutosave` only afterwards, so the tests
 * count just the saves made from then on, and nothing is written by it.
 */
function play(...parts: Parameters<typeof mountGame>) {
  const { game } = mountGame(...parts)
  game.entry.enterPlay()
  const saveAutosave = vi.fn(async () => null)
  Object.assign(game.store, { saveAutosave })
  return { game, saveAutosave, ...game }
}

test('finding the soulmate ends the search, saves it, and lets the bird fly on by itself', () => {
  const { game, view, store, saveAutosave, autopilot } = play()
  view.isAutoCooEnabled = true
  game.clock.elapsedTime = 899.9
  // The call is not awaited: the city must already have changed when the next line ends the
  // search, or Paris would not be the one completed.
  void store.switchCity('paris')
  game.ending.handleSoulmateFound()
  expect(earned).toEqual(['FIND_SOULMATE', 'COMPLETE_PARIS', 'SPEEDRUNNER'])
  expect(view).toMatchObject({ showGameOver: true, isNewRecordTime: false })
  expect(store.completedCities.paris).toMatchObject({ playTime: 899.9 })
  // The bird flies on silently behind the ending. `flyOn` leaves `isAutoCooEnabled` untouched, so
  // the player's own `true` is still there after continuing.
  expect(autopilot.manager).toMatchObject({ enabled: true, silentMode: true })
  expect(saveAutosave).toHaveBeenCalledTimes(1)

  game.ending.handleContinueGame()
  expect(earned.at(-1)).toBe('KEEP_FLYING')
  expect(view).toMatchObject({ showGameOver: false, isAutoplayEnabled: false, isAutoCooEnabled: true })
  expect(autopilot.manager.enabled).toBe(false)
  expect(store.gameOverDismissed).toBe(true)
  expect(saveAutosave).toHaveBeenCalledTimes(2)
})

// Clues stay off throughout, yet the flight on autopilot is filed apart from the flights by hand.
test('a record is a shorter time with as many clues, and a time on autopilot counts as one with all clues', () => {
  const { game, view, store } = play()
  store.cluesEnabled = false
  const find = (seconds: number) => {
    game.clock.elapsedTime = seconds
    game.ending.handleSoulmateFound()
    game.ending.handleContinueGame()
    return view.isNewRecordTime
  }
  // The first time has nothing to beat, an equal time is no record, and 1990 beats 2000.
  expect([2000, 2000, 1990].map(find)).toEqual([false, false, true])
  earned.length = 0
  game.autopilot.toggle(true)
  // 100 seconds is far below 1990 but is no record, since no earlier time with all clues exists.
  // The time without clues therefore stays at 1990.
  expect(find(100)).toBe(false)
  expect(earned).toEqual(expect.arrayContaining(['BLIND_LOVE', 'AUTOPILOT']))
  expect(store.completedCities[store.currentCity]).toMatchObject({ playTime: 100, noCluesPlayTime: 1990 })
  // `toggle(true)` switched automatic coos on and remembered the player's own `false`, which must
  // be back after the ending.
  expect(view.isAutoCooEnabled).toBe(false)
})

test('in a game with others the host ends the search once, and only the finder earns achievements', () => {
  const world = {
    networkManager: { playerId: 'me', getDisplayName: () => '' },
    pigeonManager: { updateSoulmateFromServer: vi.fn(), markSoulmateFoundVisual: vi.fn() },
    gridSectionManager: {
      worldGridBounds: { minGX: 0, maxGX: 50, minGZ: 0, maxGZ: 50 },
      setServerSoulmateGridSection: vi.fn(),
      spawnSoulmateIfLoaded: vi.fn(),
      chosenPigeon: null,
    },
  }
  const { view, saveAutosave } = play({ networkManager: world.networkManager as never }, world as never)
  const update = { gridKey: '4,5', position: { x: 1, y: 2, z: 3 }, velocity: { x: 0, z: 0 }, foundBy: '', seq: 1 }
  const tell = (more: object) => gameEvents.emit('soulmateUpdate', { ...update, found: false, ...more })
  // Column 51 lies outside the grid, which ends at 50, and the next update has a position that is
  // not a number. Both claim a find, yet neither may touch the world.
  tell({ gridKey: '51,5', found: true })
  tell({ position: { x: Number.NaN, y: 0, z: 0 }, found: true })
  expect(world.gridSectionManager.setServerSoulmateGridSection).not.toHaveBeenCalled()
  // A valid update without a find only places the soulmate, in the section read from '4,5'.
  tell({})
  expect(world.gridSectionManager.spawnSoulmateIfLoaded).toHaveBeenCalledWith(4, 5)
  expect(view.showGameOver).toBe(false)
  // Another player is named first, so the later update naming this player must change nothing: the
  // pigeon is marked once and no achievement is earned.
  tell({ found: true, foundBy: 'you' })
  tell({ found: true, foundBy: 'me' })
  expect(view.showGameOver).toBe(true)
  expect(world.pigeonManager.markSoulmateFoundVisual).toHaveBeenCalledTimes(1)
  expect(earned).toEqual([])
  expect(saveAutosave).not.toHaveBeenCalled()
})

test('players who look for one another are told who found whom', () => {
  const remotePlayerManager = { applyFoundVisual: vi.fn(), getMesh: vi.fn(() => null) }
  const networkManager = { playerId: 'me', getDisplayName: (id: string) => `Player ${id}` }
  const options = { networkManager: networkManager as never, gameMode: 'findEachOther' } as const
  const { game, view, store } = play(options, { remotePlayerManager, networkManager } as never)
  const found = { finderId: 'me', foundId: '2', isFinderLocalPlayer: true, isFoundLocalPlayer: false }
  // The result has to be visible at once, so the ending must lift the pause and close the
  // settings.
  game.pause.pause()
  view.showSettings = true
  gameEvents.emit('playerFound', { ...found, position: { x: 0, y: 0, z: 0 } })
  expect(view.findEachOtherResult).toMatchObject({ finderName: 'You', foundName: 'Player 2' })
  expect([store.isPaused, view.showSettings]).toEqual([false, false])
  expect(remotePlayerManager.applyFoundVisual).toHaveBeenCalledWith('2')
  game.ending.handleContinueGame()
  expect(earned).toEqual(['KEEP_FLYING'])
  // Unlike after finding the soulmate, the ending is not stored as dismissed. The dove flies only
  // when that flag is set.
  expect(store.gameOverDismissed).toBe(false)
})
