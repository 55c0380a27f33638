import { computed } from 'vue'
import {
  aggregateCoverage,
  type Coverage,
  computeSectionTotals,
  gridRangeForTile,
  type SectionHitRecord,
  type WorldBounds,
} from '@/core/GridCoverage'
import { isTileInWorld } from '@/core/tileMaths'
import type { GameState } from './state'

/** `hitPercentage` is the ratio, 0 to 1. */
export type TileCoverage = Coverage & { hitPercentage: number }

const NO_COVERAGE: TileCoverage = {
  totalHits: 0,
  totalPigeons: 0,
  ratio: 0,
  hitPercentage: 0,
  isComplete: false,
  visitedSections: 0,
  totalSections: 0,
  hasData: false,
}

let counted: ({ world: WorldBounds } & ReturnType<typeof computeSectionTotals>) | undefined

/** The pigeons of a world, counted once for each city. */
export function pigeonsOf(world: WorldBounds): ReturnType<typeof computeSectionTotals> {
  if (counted?.world !== world) counted = { world, ...computeSectionTotals(world) }
  return counted
}

export const coverageActions = (state: GameState) => ({
  updateGridHitData({ gridKey, totalPigeons, pigeonsHit }: { gridKey: string } & SectionHitRecord) {
    state.gridHitData.set(gridKey, { totalPigeons, pigeonsHit })
    state.gridHitVersion++
  },

  /** A section that somebody has been to keeps its record. */
  initializeGridHitData({ gridKey, totalPigeons }: { gridKey: string; totalPigeons: number }) {
    if (state.gridHitData.has(gridKey)) return
    state.gridHitData.set(gridKey, { totalPigeons, pigeonsHit: 0 })
    state.gridHitVersion++
  },
})

/** The HUD and the maps ask for these all the time. Each is worked out once after a change of the grid's hits. */
export function coverageGetters(state: GameState) {
  const tiles = new Map<string, TileCoverage>()
  let version = -1

  function coverageOfTile(tileX: number, tileY: number): TileCoverage {
    if (version !== state.gridHitVersion) tiles.clear()
    version = state.gridHitVersion
    const key = `${tileX},${tileY}`
    const coverage = tiles.get(key) ?? computeCoverage(tileX, tileY)
    tiles.set(key, coverage)
    return coverage
  }

  function computeCoverage(tileX: number, tileY: number): TileCoverage {
    const { worldConfig, gridHitData } = state
    if (!isTileInWorld(worldConfig, tileX, tileY)) return NO_COVERAGE
    const { sectionTotals } = pigeonsOf(worldConfig.world)
    const sections = gridRangeForTile(worldConfig, tileX, tileY)
    const coverage = aggregateCoverage({ ...sections, gridHitData, sectionTotals })
    return { ...coverage, hitPercentage: coverage.ratio }
  }

  return {
    /** Of one map tile: `store.getHitPercentageForMapTile(tileX, tileY)`. */
    getHitPercentageForMapTile: computed(() => coverageOfTile),

    /** Of the tile under the player. */
    currentGridCoverageData: computed(() => {
      const { coordUtils, currentGrid, worldConfig } = state
      if (!coordUtils) return NO_COVERAGE
      return coverageOfTile(worldConfig.baseTileX + currentGrid.x, worldConfig.baseTileY + currentGrid.z)
    }),

    worldCoverageData: computed(() => {
      void state.gridHitVersion // the records themselves are not reactive
      const { worldTotalPigeons } = pigeonsOf(state.worldConfig.world)
      let totalHits = 0
      let seen = 0
      let missing = false
      for (const { totalPigeons, pigeonsHit } of state.gridHitData.values()) {
        totalHits += pigeonsHit
        seen += totalPigeons
        if (pigeonsHit < totalPigeons) missing = true
      }
      return {
        ratio: worldTotalPigeons ? totalHits / worldTotalPigeons : 0,
        totalHits,
        totalPigeons: worldTotalPigeons,
        isComplete: !missing && seen === worldTotalPigeons && seen > 0,
      }
    }),
  }
}
