/*
 * Derives the rewards for a finished search from its facts alone, without changing any state. Both
 * functions treat a clue density below 1 as half clues, but only `clueMode` lets the autopilot
 * override this.
 */
import type { AchievementId } from '@/core/achievementIds'
import type { CityId } from '@/core/cities/types'

/** How the soulmate was found. */
export interface Search {
  city: CityId
  /** Time of play. */
  seconds: number
  cluesEnabled: boolean
  clueDensity: number
  onAutopilot: boolean
}

const SPEEDRUN_SECONDS = 15 * 60

/**
 * A city without an entry gives undefined, which `achievementsOf` drops.
 */
const COMPLETION: Partial<Record<CityId, AchievementId>> = {
  london: 'COMPLETE_LONDON',
  amsterdam: 'COMPLETE_AMSTERDAM',
  paris: 'COMPLETE_PARIS',
  nyc: 'COMPLETE_NYC',
  tokyo: 'COMPLETE_TOKYO',
  procedural: 'COMPLETE_MYSTERY_MAP',
}

/**
 * London in 800 seconds with clues at density 0.5 earns FIND_SOULMATE, HALF_MEASURE,
 * COMPLETE_LONDON and SPEEDRUNNER. At exactly 900 seconds the last one is missed.
 */
export function achievementsOf({ city, seconds, cluesEnabled, clueDensity, onAutopilot }: Search): AchievementId[] {
  const earned: [AchievementId | undefined, boolean][] = [
    ['FIND_SOULMATE', true],
    ['BLIND_LOVE', !cluesEnabled],
    ['HALF_MEASURE', cluesEnabled && clueDensity < 1],
    [COMPLETION[city], true],
    ['SPEEDRUNNER', seconds < SPEEDRUN_SECONDS],
    ['AUTOPILOT', onAutopilot],
  ]
  return earned.flatMap(([id, isEarned]) => (id && isEarned ? [id] : []))
}

/** With how many clues the soulmate was found, and which best time that counts for. Autopilot counts as all clues. */
export function clueMode({ cluesEnabled, clueDensity, onAutopilot }: Search) {
  // At most one of the two flags is true, as they need opposite values of `cluesEnabled`.
  const noClues = !onAutopilot && !cluesEnabled
  const halfClues = !onAutopilot && cluesEnabled && clueDensity < 1
  const time: 'noCluesPlayTime' | 'halfCluesPlayTime' | 'playTime' = noClues
    ? 'noCluesPlayTime'
    : halfClues
      ? 'halfCluesPlayTime'
      : 'playTime'
  return { noClues, halfClues, time }
}
