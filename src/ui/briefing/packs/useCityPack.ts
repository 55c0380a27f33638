import { computed, type Ref, reactive, ref, watch } from 'vue'
import type { CityId } from '@/core/cities/types'
import { canDownloadCities, isCityCarried } from '@/core/cityCatalogue'
import { i18n } from '@/i18n/i18n'
import type { MobileAssetManager } from '@/state/packs/MobileAssetManager'
import { formatSize, getCitySize } from '@/state/packs/manifest'
import { useGameStore } from '@/state/store'

/**
 * State of the city's download on a phone, and the buttons to change it. Everywhere else all cities count as installed.
 * While a game begins (`isTransitioning`) the player can't download, update or delete the city.
 */
export function useCityPack(city: Ref<CityId>, isTransitioning: Ref<boolean>) {
  const store = useGameStore()
  const citySizeLabel = ref<string | null>(null)
  /** The city for which the last action has failed. */
  const failedCity = ref<CityId | null>(null)
  const deletingCity = ref<CityId | null>(null)
  const isCancelling = ref(false)

  const isPack = computed(() => canDownloadCities() && !isCityCarried(city.value))
  const installState = computed(() =>
    isPack.value ? (store.cityInstallState[city.value] ?? 'not_installed') : 'installed',
  )

  /** Runs an action on the city in view. It stays with that city when the player turns to another one meanwhile. */
  async function attempt(
    complaint: string,
    act: (packs: MobileAssetManager, cityKey: CityId) => unknown,
  ): Promise<void> {
    const cityKey = city.value
    failedCity.value = null
    try {
      const { mobileAssetManager } = await import('@/state/packs/MobileAssetManager')
      await act(mobileAssetManager, cityKey)
    } catch (error) {
      console.warn(complaint, error)
      failedCity.value = cityKey
    }
  }

  const download = () => attempt('Download failed:', (packs, cityKey) => packs.downloadCity(cityKey))

  async function update() {
    if (!confirm(i18n.global.t('store.updateConfirm'))) return
    await attempt('Update city failed:', (packs, cityKey) => packs.updateCity(cityKey))
  }

  async function cancel() {
    isCancelling.value = true
    await attempt('Cancel download failed:', (packs, cityKey) => packs.cancelDownload(cityKey))
  }

  async function remove() {
    if (!confirm(i18n.global.t('store.deleteCity'))) return
    deletingCity.value = city.value
    await attempt('Delete city failed:', (packs, cityKey) => packs.deleteCity(cityKey))
    deletingCity.value = null
  }

  /** Asks how large the city's download is, and whether there is an update. Without a network both stay unknown. */
  async function refreshCityPackInfo(cityKey: CityId) {
    citySizeLabel.value = null
    if (!isPack.value) return
    try {
      const { mobileAssetManager } = await import('@/state/packs/MobileAssetManager')
      const manifest = await mobileAssetManager.fetchRemoteManifest(cityKey)
      if (city.value !== cityKey) return
      citySizeLabel.value = formatSize(getCitySize(manifest))
      await mobileAssetManager.checkCityUpdate(cityKey, manifest)
    } catch {}
  }
  watch(city, refreshCityPackInfo, { immediate: true })
  watch([city, installState], () => {
    isCancelling.value = false
  })

  const canDelete = computed(() => isPack.value && installState.value === 'installed')
  const isBusy = computed(() => isTransitioning.value || deletingCity.value !== null)

  return reactive({
    installState,
    /** Progress of the download in percent. It stays below 100 until the city is installed. */
    percent: computed(() => Math.min(99, Math.floor(100 * (store.cityDownloadProgress[city.value] ?? 0)))),
    hasFailed: computed(() => failedCity.value === city.value),
    isCancelling,
    /** Rows for the briefing's menu. */
    rows: computed(() => [
      {
        name: 'download',
        text: 'store.downloadToPlay',
        size: citySizeLabel.value,
        isMain: true,
        isHidden: installState.value !== 'not_installed',
        isDisabled: isBusy.value,
        act: download,
      },
      {
        name: 'update',
        text: 'store.updateAvailable',
        size: store.cityUpdateSize[city.value],
        isHidden: !canDelete.value || !store.cityUpdateAvailable[city.value],
        isDisabled: isBusy.value,
        act: update,
      },
      {
        name: 'delete',
        text: 'store.deleteCity',
        isHidden: !canDelete.value,
        isDisabled: isBusy.value,
        act: remove,
      },
      {
        name: 'cancel',
        text: 'multiplayer.cancel',
        isHidden: installState.value !== 'downloading',
        isDisabled: isCancelling.value,
        act: cancel,
      },
    ]),
  })
}
