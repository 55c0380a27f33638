import { computed } from 'vue'
import {
  aggregateCoverage,
  type Coverage,
  gridRangeForBounds,
  gridRangeForTile,
  type SectionHitRecord,
} from '@/core/GridCoverage'
import { isTileInWorld, parseSectionKey } from '@/core/tileMaths'
import type { GameState } from './state'

/** Coverage of a tile. `hitPercentage` is a share from 0 to 1. */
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

/**
 * How many of the city's pigeons have been hit. The HUD and the maps ask all the time, so the result for each tile is
 * cached until a pigeon is hit there.
 */
export function coverage(state: GameState) {
  const tiles = new Map<string, TileCoverage>()
  let measured: Pick<GameState, 'gridHitData' | 'worldConfig'> | undefined // records of the cached tiles

  function coverageOfTile(tileX: number, tileY: number): TileCoverage {
    const { gridHitData, worldConfig } = state
    void state.gridHitVersion // makes getters depend on the records, which aren't reactive
    if (measured?.gridHitData !== gridHitData || measured.worldConfig !== worldConfig) {
      measured = { gridHitData, worldConfig }
      tiles.clear()
    }
    const key = `${tileX},${tileY}`
    const known = tiles.get(key)
    if (known) return known
    if (!isTileInWorld(worldConfig, tileX, tileY)) return NO_COVERAGE
    const found = aggregateCoverage({ ...gridRangeForTile(worldConfig, tileX, tileY), gridHitData })
    const result = { ...found, hitPercentage: found.ratio }
    tiles.set(key, result)
    return result
  }

  function setSection(key: string, record: SectionHitRecord): void {
    state.gridHitData.set(key, record)
    state.gridHitVersion++
    forgetTilesOf(key)
  }

  /** Clears the cache for the tiles of a section: one at the edge of a tile belongs to both. */
  function forgetTilesOf(section: string): void {
    const { baseTileX, baseTileY, tileSize, grid } = state.worldConfig
    const { gx, gz } = parseSectionKey(section)
    for (const x of [gx, gx + 1]) {
      for (const z of [gz, gz + 1]) {
        const tileX = baseTileX + Math.floor((x * grid.pointWidth) / tileSize)
        const tileY = baseTileY + Math.floor((z * grid.pointHeight) / tileSize)
        tiles.delete(`${tileX},${tileY}`)
      }
    }
  }

  const worldBounds = computed(() => state.worldConfig.world)
  const worldTotalPigeons = computed(
    () => aggregateCoverage({ ...gridRangeForBounds(worldBounds.value), gridHitData: new Map() }).totalPigeons,
  )

  return {
    updateGridHitData({ gridKey, totalPigeons, pigeonsHit }: { gridKey: string } & SectionHitRecord) {
      setSection(gridKey, { totalPigeons, pigeonsHit })
    },

    /** Adds the record of a section, unless it has one. */
    initializeGridHitData({ gridKey, totalPigeons }: { gridKey: string; totalPigeons: number }) {
      if (!state.gridHitData.has(gridKey)) setSection(gridKey, { totalPigeons, pigeonsHit: 0 })
    },

    /** Function for the coverage of a map tile: `store.getHitPercentageForMapTile(tileX, tileY)`. */
    getHitPercentageForMapTile: computed(() => coverageOfTile),

    /** Coverage of the tile under the player. */
    currentGridCoverageData: computed(() => {
      const { coordUtils, currentGrid, worldConfig } = state
      if (!coordUtils) return NO_COVERAGE
      return coverageOfTile(worldConfig.baseTileX + currentGrid.x, worldConfig.baseTileY + currentGrid.z)
    }),

    worldCoverageData: computed(() => {
      void state.gridHitVersion
      let totalHits = 0
      let seen = 0
      let missing = false
      for (const { totalPigeons, pigeonsHit } of state.gridHitData.values()) {
        totalHits += pigeonsHit
        seen += totalPigeons
        if (pigeonsHit < totalPigeons) missing = true
      }
      const totalPigeons = worldTotalPigeons.value
      return { ratio: totalHits / totalPigeons, totalHits, totalPigeons, isComplete: !missing && seen === totalPigeons }
    }),
  }
}
