/*
 * Changes the city of the game and derives what depends on its place. The actions write a new
 * world configuration and coordinate converter into the shared state, from which the getters
 * compute the options of the city grid and the player's latitude and longitude. The configuration
 * is read from `cityManager`, so the manager has to switch first.
 */
import { computed } from 'vue'
import { cityManager } from '@/core/CityManager'
import type { CityId } from '@/core/cities/types'
import { CoordUtils } from '@/core/tileMaths'
import { writeLastPlayedMarker } from './saves/SaveDatabase'
import type { GameState } from './state'
import { buildWorldConfig, randomSpawnPosition } from './worldConfig'

export function worldActions(state: GameState) {
  function initializeWorldConfig() {
    // Replaced as a whole, because the store's state is only shallowly reactive: a change inside
    // the old record would not refresh the getters.
    state.worldConfig = buildWorldConfig()
    state.coordUtils = new CoordUtils(state.worldConfig)
  }

  return {
    initializeWorldConfig,

    /** Switches the city before the call returns; an unknown one changes nothing. The state of the game is kept. */
    async switchCity(city: CityId): Promise<void> {
      if (!cityManager.setCurrentCity(city)) return
      state.currentCity = city
      initializeWorldConfig()
      state.gridHitVersion++
      state.player.position = randomSpawnPosition(cityManager.getCurrentConfig())
      state.forceTileVisit = true
      await writeLastPlayedMarker(city)
    },
  }
}

export const worldGetters = (state: GameState) => ({
  /** Options from which the city grid is created. */
  cityGridConfig: computed(() => {
    const { baseTileX, baseTileY, tileSize, zoom, tilesX, tilesY, world, geographicBounds } = state.worldConfig
    return {
      baseTileX,
      baseTileY,
      tileSize,
      zoom,
      tilesX,
      tilesY,
      tileCount: tilesX * tilesY,
      minX: world.min_x,
      maxX: world.max_x,
      minZ: world.min_z,
      maxZ: world.max_z,
      geographicBounds,
    }
  }),

  playerLatLon: computed(() => {
    const { x, z } = state.player.position
    // While there is no `coordUtils`, a fixed place is returned instead.
    return state.coordUtils?.worldToLatLon(x, z) ?? { lat: 51.5, lon: -0.1 }
  }),
})
