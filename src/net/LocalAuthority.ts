/*
 * Listens for `pigeonHit`, decides whether the hit counts, writes the new section count and score
 * to the store, and then announces them through `gameEvents`. The store holds the counts, and this
 * class itself keeps just the recent ids. Listening starts in the constructor and ends with
 * `dispose`.
 */
import { type GameEvents, gameEvents } from '@/core/EventBus'
import { gridRangeForBounds, type SectionRange, sectionPigeonCount } from '@/core/GridCoverage'
import { parseSectionKey, sectionKey } from '@/core/tileMaths'
import type { GameStore } from '@/state/store'
import { RecentIds } from './RecentIds'

const PROCESSED_CAP = 10_000

/** Counts the pigeons that are found in a game played alone. */
export class LocalAuthority {
  /** Ids of the last hits, counted or refused, the oldest first. No id counts twice. */
  readonly processedHitIds = new RecentIds(PROCESSED_CAP)
  readonly #store: GameStore
  readonly #range: SectionRange
  readonly #unsubscribers: (() => void)[]

  constructor(store: GameStore) {
    this.#store = store
    this.#range = gridRangeForBounds(store.worldConfig.world, store.worldConfig.grid.pointWidth)
    // `remember` comes first, so an id that `#count` refuses stays refused when it is sent again.
    this.#unsubscribers = [
      gameEvents.on('pigeonHit', (hit) => this.processedHitIds.remember(hit.hitId) && this.#count(hit)),
      gameEvents.on('soulmateFound', () => gameEvents.emit('scoreChanged', { score: store.currentScore, delta: 0 })),
    ]
  }

  #count({ gridKey, isSoulmate }: GameEvents['pigeonHit']): void {
    const store = this.#store
    // Hits outside the world are dropped silently; a missing section inside it is worth a warning.
    if (!this.#isInWorld(gridKey)) return
    const section = store.gridHitData.get(gridKey)
    if (!section) {
      console.warn(`LocalAuthority: No grid data for ${gridKey}`)
      return
    }
    let { totalPigeons, pigeonsHit } = section
    if (isSoulmate) {
      // Until it is found, the soulmate counts as one more pigeon of its section.
      totalPigeons = sectionPigeonCount(gridKey)
      // The total has just lost the soulmate, so the hits must not exceed it.
      pigeonsHit = Math.min(pigeonsHit, totalPigeons)
    } else {
      // Keeps the last place for the hidden soulmate: with 13 pigeons and 12 hit, 12 >= 13 - 1
      // refuses another ordinary hit.
      if (pigeonsHit >= totalPigeons - (this.#hidesSoulmate(gridKey) ? 1 : 0)) return
      pigeonsHit++
    }
    const counted = { gridKey, totalPigeons, pigeonsHit }
    // The store changes before the events go out, so listeners that read it see the new numbers.
    store.updateGridHitData(counted)
    if (!isSoulmate) {
      const score = store.currentScore + 1
      store.setCurrentScore(score)
      gameEvents.emit('scoreChanged', { score, delta: 1 })
    }
    gameEvents.emit('gridHitDataUpdated', counted)
  }

  /**
   * Both ends of the range belong to the world.
   */
  #isInWorld(gridKey: string): boolean {
    const { gx, gz } = parseSectionKey(gridKey)
    const { minGX, maxGX, minGZ, maxGZ } = this.#range
    return gx >= minGX && gx <= maxGX && gz >= minGZ && gz <= maxGZ
  }

  #hidesSoulmate(gridKey: string): boolean {
    const { hasFoundSoulmate, soulmateGridSection: home } = this.#store
    return !hasFoundSoulmate && home !== null && sectionKey(home.x, home.z) === gridKey
  }

  dispose(): void {
    for (const unsubscribe of this.#unsubscribers) unsubscribe()
    this.processedHitIds.clear()
  }
}
