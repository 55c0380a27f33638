import { computed } from 'vue'
import { buildType } from '@/core/build'
import type { CityId } from '@/core/cities/types'
import { getSelectableCities, isCityCarried } from '@/core/cityCatalogue'
import type { GameState, InstallState } from '../state'

/** Actions for the cities that phones download as packs. `MobileAssetManager` calls them. */
export const packActions = (state: GameState) => ({
  setCityInstallState({ cityKey, status }: { cityKey: CityId; status: InstallState }) {
    state.cityInstallState = { ...state.cityInstallState, [cityKey]: status }
  },
  setCityDownloadProgress({ cityKey, progress }: { cityKey: CityId; progress: number }) {
    state.cityDownloadProgress = { ...state.cityDownloadProgress, [cityKey]: progress }
  },
  setCityUpdateAvailable({
    cityKey,
    available,
    sizeLabel = null,
  }: {
    cityKey: CityId
    available: boolean
    sizeLabel?: string | null
  }) {
    state.cityUpdateAvailable = { ...state.cityUpdateAvailable, [cityKey]: available }
    state.cityUpdateSize = { ...state.cityUpdateSize, [cityKey]: available ? sizeLabel : null }
  },
})

export function packGetters(state: GameState) {
  const isOnDevice = (city: CityId) =>
    buildType !== 'mobile' ||
    state.cityInstallState[city] === 'installed' ||
    city === 'procedural' ||
    isCityCarried(city)

  function access(city: CityId): 'ok' | 'locked' | 'not_downloaded' {
    const row = getSelectableCities(state.completedCities).find(({ key }) => key === city)
    if (!row?.unlocked) return 'locked'
    return isOnDevice(city) ? 'ok' : 'not_downloaded'
  }

  return {
    /** Function that says whether a city can be played, or why not: `store.cityAccessReason(city)`. */
    cityAccessReason: computed(() => access),
    canAccessCity: computed(() => (city: CityId) => access(city) === 'ok'),
  }
}
