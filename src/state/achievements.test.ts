/*
 * Checks which achievements a state of the game earns, and how an unlocked one reaches the desktop
 * shell. The table lays small changes over a baseline that earns nothing, while the second test
 * drives the app's bus with fake timers and a stubbed shell.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { appBus } from '@/core/appBus'
import { achievementsIn, reportAchievements } from './achievements'
import { resetTravelDistance } from './flightHistory'

/**
 * Several values sit just below a limit, such as a score of 999, nine roofs and one visited tile
 * of two, so a single override in a row shows its own effect.
 */
const nothing = {
  currentCity: 'london',
  currentScore: 999,
  sessionBestStreak: 24,
  visitedTiles: new Set(['a']),
  barrelRollDone: false,
  discoveredLandmarks: new Set<string>(),
  discoveredLandmarksCount: 0,
  discoveredRoofsCount: 9,
  currentGridCoverageData: { isComplete: false },
  cityGridConfig: { tilesX: 2, tilesY: 1 },
} as unknown as Parameters<typeof achievementsIn>[0]

// Runs after failed tests too, so the fake clock and the stubbed shell can't leak into the next
// one.
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test.each([
  [{}, []],
  [{ currentScore: 1000 }, ['THOUSAND_PIGEONS']],
  [{ currentScore: 100_000 }, ['THOUSAND_PIGEONS', 'TEN_THOUSAND_PIGEONS', 'HUNDRED_K_PIGEONS']],
  [{ visitedTiles: new Set(['a', 'b']) }, ['ALL_TILES']],
  [{ sessionBestStreak: 100 }, ['COMBO_25', 'COMBO_50', 'COMBO_100']],
  [{ barrelRollDone: true }, ['BARREL_ROLL']],
  [{ discoveredLandmarksCount: 25 }, ['TOURIST', 'SIGHTSEER']],
  [{ discoveredLandmarks: new Set(['custom/The Pigeon']) }, []],
  [{ currentCity: 'procedural', discoveredLandmarks: new Set(['custom/The Pigeon']) }, ['THE_PIGEON']],
  [{ currentGridCoverageData: { isComplete: true } }, ['CLEAN_SWEEP']],
  [{ discoveredRoofsCount: 10 }, ['ROOFTOPS_LONDON']],
  [{ discoveredRoofsCount: 10, currentCity: 'amsterdam' }, ['ROOFTOPS_AMSTERDAM']],
  [{ discoveredRoofsCount: 10, currentCity: 'paris' }, ['ROOFTOPS_PARIS']],
  [{ discoveredRoofsCount: 10, currentCity: 'nyc' }, ['ROOFTOPS_NYC']],
  [{ discoveredRoofsCount: 10, currentCity: 'tokyo' }, ['ROOFTOPS_TOKYO']],
  [{ discoveredRoofsCount: 10, currentCity: 'procedural' }, []],
])('a game with %j earns %j', (progress, ids) => {
  // The distance is kept outside the progress object, so the overrides can't reset it.
  resetTravelDistance()
  expect(achievementsIn({ ...nothing, ...progress } as typeof nothing)).toEqual(ids)
})

test('each achievement is offered to the shell until it is accepted, and then no more', () => {
  vi.useFakeTimers()
  // The first call throws and later ones succeed, which imitates a shell that isn't ready.
  const activateAchievement = vi.fn((_: string) => {
    if (activateAchievement.mock.calls.length === 1) throw new Error('Steam is not there yet')
  })
  const end = reportAchievements(nothing)
  appBus.emit('achievementUnlocked', 'KEEP_FLYING') // the desktop shell isn't available yet
  vi.stubGlobal('desktopShell', { activateAchievement })
  vi.advanceTimersByTime(20_000)
  appBus.emit('achievementUnlocked', 'KEEP_FLYING')
  // One call failed and one was accepted; the repeated unlock must not add a third.
  expect(activateAchievement.mock.calls).toEqual([['KEEP_FLYING'], ['KEEP_FLYING']])
  end()
})
