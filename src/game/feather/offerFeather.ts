import { clamp } from '@/core/maths'
import { sectionKey } from '@/core/tileMaths'
import type { GameStore } from '@/state/store'
import { FEATHER_CLUE_CONFIG as config } from './featherConfig'

/** When the next feather may come. Milliseconds of the page's clock, which runs on while the game is paused. */
export interface FeatherOffers {
  /** Null before the first look. */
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
/** Sections from the soulmate's own within which the player is "there". */
const NEARBY = 2

export interface Seeker {
  now: number
  /** Of this game. */
  playSeconds: number
  /** Sections to the middle of the soulmate's. */
  distance: number
  store: Pick<GameStore, 'clueDensity' | 'gridHitData' | 'soulmateGridSection'>
  isGettingWarmer(): boolean
}

/** Is it time for a feather? Asked from `nextCheckAt` on, every five seconds. */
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

/** Every other pigeon of its section has been found. */
function isOnlySoulmateLeft({ gridHitData, soulmateGridSection: section }: Seeker['store']): boolean {
  const hits = section && gridHitData.get(sectionKey(section.x, section.z))
  return Boolean(hits && hits.pigeonsHit >= hits.totalPigeons - 1)
}
