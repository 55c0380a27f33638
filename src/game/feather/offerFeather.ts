import { clamp } from '@/core/maths'
import { sectionKey } from '@/core/tileMaths'
import type { GameStore } from '@/state/store'
import { FEATHER_CLUE_CONFIG as config } from './featherConfig'

/** When the next feather may appear, in milliseconds of the page's clock, which runs on while the game is paused. */
export interface FeatherOffers {
  /** Time of the first check; null before. */
  started: { at: number; playSeconds: number } | null
  nextCheckAt: number
  lastFeatherAt: number
  hasOffered: boolean
  nextRollAt: number
}

export const noOffers = (): FeatherOffers => ({
  started: null,
  nextCheckAt: 0,
  lastFeatherAt: 0,
  hasOffered: false,
  nextRollAt: 0,
})

const CHECK_MS = 5000
const MINUTE = 60_000
/** Distance to the middle of the soulmate's section up to which the player is near it, in sections. */
const NEARBY = 2

export interface Seeker {
  now: number
  /** Seconds of play in this game. */
  playSeconds: number
  /** Distance to the middle of the soulmate's section, in sections. */
  distance: number
  store: Pick<GameStore, 'clueDensity' | 'gridHitData' | 'soulmateGridSection'>
  isGettingWarmer(): boolean
}

/** True if a feather is due. Call it again when `nextCheckAt` has come. */
export function isFeatherDue(
  offers: FeatherOffers,
  { now, playSeconds, distance, store, isGettingWarmer }: Seeker,
): boolean {
  offers.nextCheckAt = now + CHECK_MS
  if (!offers.started) {
    offers.started = { at: now, playSeconds }
    offers.lastFeatherAt = offers.nextRollAt = now
    return false
  }
  if (playSeconds - offers.started.playSeconds < 60 * config.eligibleAfterMinutes) return false
  const rest = (now - offers.lastFeatherAt) / MINUTE
  const isDue = isOnlySoulmateLeft(store) && distance <= NEARBY ? rest >= config.rescueCooldownMinutes : isRolled()
  if (isDue) {
    offers.lastFeatherAt = offers.nextRollAt = now
    offers.hasOffered = true
  }
  return isDue

  function isRolled(): boolean {
    if (rest < (offers.hasOffered ? config.cooldownMinutes : config.eligibleAfterMinutes)) return false
    if (now < offers.nextRollAt) return false
    offers.nextRollAt = now + 1000 * config.rollIntervalSeconds
    return !isGettingWarmer() && Math.random() < clamp(config.rollChance * store.clueDensity, 0, 1)
  }
}

/** True if every other pigeon of the soulmate's section has been hit. */
function isOnlySoulmateLeft({ gridHitData, soulmateGridSection: section }: Seeker['store']): boolean {
  const hits = section && gridHitData.get(sectionKey(section.x, section.z))
  return Boolean(hits && hits.pigeonsHit >= hits.totalPigeons - 1)
}
