import { computed } from 'vue'
import { buildType } from '@/core/build'
import type { CityId } from '@/core/cities/types'
import { getSelectableCities, isCityCarried } from '@/core/cityCatalogue'
import type { GameState, InstallState } from '../state'

/** On phones every city is a pack to download. The pack manager writes these, the city selection reads them. */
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
    /** `store.cityAccessReason(city)`: why a city can be played, or not. */
    cityAccessReason: computed(() => access),
    canAccessCity: computed(() => (city: CityId) => access(city) === 'ok'),
  }
}
