/*
 * Records what the player finds in the game state and derives progress counts from it. Landmarks
 * and roofs go into sets, so finding one twice leaves its count unchanged. The getters read the
 * same state through computed values and look up the landmark list of the current city.
 */
import { computed } from 'vue'
import { getCityConfig } from '@/core/cities'
import type { GameState, GridPoint } from './state'

export const discoveryActions = (state: GameState) => ({
  addExploredTile(tileKey: string) {
    state.exploredTiles.add(tileKey)
  },

  discoverLandmark({ name, osmRef, position }: { name: string; osmRef?: string | null; position?: GridPoint | null }) {
    // An empty reference falls back to the name too.
    const key = osmRef || name
    state.discoveredLandmarks.add(key)
    if (position) state.discoveredLandmarkData[key] = { x: position.x, z: position.z }
  },

  discoverRoof({ roofId }: { roofId: string }) {
    if (roofId) state.discoveredRoofs.add(roofId)
  },
  setTotalRoofs(count?: number) {
    state.totalRoofs = count || 0
  },
})

const MAP_REFERENCE = /^(node|way|relation|custom)\//

export function discoveryGetters(state: GameState) {
  // `worldConfig` is replaced with every city, even when one generated city follows another.
  const city = computed(() => getCityConfig(state.worldConfig.heightmapNamespace))
  const curatedLandmarks = computed(() => city.value.landmarks)

  return {
    curatedLandmarks,
    totalLandmarks: computed(() => city.value.validation.totalLandmarks),

    /** Number of discovered landmarks, without those of the map that aren't on the city's list. */
    discoveredLandmarksCount: computed(() => {
      const curated = curatedLandmarks.value
      if (!Object.keys(curated).length) return state.discoveredLandmarks.size
      const custom = new Set(city.value.customLandmarks?.map(({ name }) => `custom/${name}`))
      // In a city with a list, `way/5` counts only if listed there, and `custom/Foo` also if a
      // custom landmark is named Foo. A plain name has no such prefix and counts.
      const counts = (key: string) => key in curated || custom.has(key) || !MAP_REFERENCE.test(key)
      return [...state.discoveredLandmarks].filter(counts).length
    }),

    discoveredRoofsCount: computed(() => state.discoveredRoofs.size),
  }
}
