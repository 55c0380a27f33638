import { watch } from 'vue'
import type { AchievementId } from '@/core/achievementIds'
import { appBus } from '@/core/appBus'
import type { CityId } from '@/core/cities/types'
import { desktopShell } from '@/host/desktopShell'
import { getTravelDistance } from './flightHistory'
import type { GameStore } from './store'

const EVERY_MS = 5000

const ROOFTOPS: Partial<Record<CityId, AchievementId>> = {
  london: 'ROOFTOPS_LONDON',
  amsterdam: 'ROOFTOPS_AMSTERDAM',
  paris: 'ROOFTOPS_PARIS',
  nyc: 'ROOFTOPS_NYC',
  tokyo: 'ROOFTOPS_TOKYO',
}

type Progress = Pick<
  GameStore,
  | 'currentCity'
  | 'currentScore'
  | 'sessionBestStreak'
  | 'visitedTiles'
  | 'barrelRollDone'
  | 'discoveredLandmarks'
  | 'discoveredLandmarksCount'
  | 'discoveredRoofsCount'
  | 'currentGridCoverageData'
  | 'cityGridConfig'
>

const hasSeenAllTiles = ({ cityGridConfig: { tilesX, tilesY }, visitedTiles }: Progress) =>
  tilesX * tilesY > 0 && visitedTiles.size >= tilesX * tilesY

/** Achievements that follow from the state of a game. The others are reported when they happen. */
const EARNED: [AchievementId, (game: Progress) => boolean][] = [
  ['THOUSAND_PIGEONS', ({ currentScore }) => currentScore >= 1000],
  ['TEN_THOUSAND_PIGEONS', ({ currentScore }) => currentScore >= 10_000],
  ['HUNDRED_K_PIGEONS', ({ currentScore }) => currentScore >= 100_000],
  ['ALL_TILES', hasSeenAllTiles],
  ['COMBO_25', ({ sessionBestStreak }) => sessionBestStreak >= 25],
  ['COMBO_50', ({ sessionBestStreak }) => sessionBestStreak >= 50],
  ['COMBO_100', ({ sessionBestStreak }) => sessionBestStreak >= 100],
  ['LONG_HAUL', () => getTravelDistance() >= 1_000_000],
  ['THE_PIGEON', (game) => game.currentCity === 'procedural' && game.discoveredLandmarks.has('custom/The Pigeon')],
  ['BARREL_ROLL', ({ barrelRollDone }) => barrelRollDone],
  ['TOURIST', ({ discoveredLandmarksCount }) => discoveredLandmarksCount >= 1],
  ['SIGHTSEER', ({ discoveredLandmarksCount }) => discoveredLandmarksCount >= 25],
  ['CLEAN_SWEEP', ({ currentGridCoverageData }) => currentGridCoverageData.isComplete],
]

export function achievementsIn(game: Progress): AchievementId[] {
  const roofs = game.discoveredRoofsCount >= 10 && ROOFTOPS[game.currentCity]
  const earned = EARNED.filter(([, isEarned]) => isEarned(game)).map(([id]) => id)
  return roofs ? [...earned, roofs] : earned
}

/**
 * Reports each achievement to the desktop shell, once per run of the program. If the shell doesn't accept one, it is
 * reported again later. Returns a function that stops the reports.
 */
export function reportAchievements(store: Progress): () => void {
  const earned = new Set<AchievementId>()
  const reported = new Set<AchievementId>()

  function offer(id: AchievementId) {
    const shell = desktopShell()
    if (reported.has(id) || !shell?.activateAchievement) return
    try {
      shell.activateAchievement(id)
      reported.add(id)
    } catch (error) {
      console.warn(`The shell didn't take the achievement ${id}:`, error)
    }
  }
  function handleAchievement(id: AchievementId) {
    if (!earned.has(id)) console.info(`Unlocking achievement: ${id}`)
    earned.add(id)
    offer(id)
  }
  function look() {
    for (const id of earned) offer(id)
    for (const id of achievementsIn(store)) if (!earned.has(id)) handleAchievement(id)
  }

  appBus.on('achievementUnlocked', handleAchievement)
  // These two may be reset with the game before the timer runs again.
  const unwatch = watch([() => store.currentGridCoverageData.isComplete, () => store.sessionBestStreak], look)
  const timer = setInterval(look, EVERY_MS)
  return () => {
    unwatch()
    clearInterval(timer)
    appBus.off('achievementUnlocked', handleAchievement)
  }
}
