import { computed, onScopeDispose, type Ref, shallowRef, triggerRef, watch } from 'vue'
import { isMobile } from '@/core/device/DevicePerformance'
import { i18n } from '@/i18n/i18n'
import { ensureNameTables } from '@/i18n/places/nameTables'
import { useGameStore } from '@/state/store'
import { allTiles, type MapTile } from '../tilesInView'
import { loadAreas, loadCompactAreas, loadStreets, recallStreets } from './labelFiles'
import { areaLabels, type MapLabel, type MapPlace, mergeStreets } from './mapLabels'

/** Names of the streets and areas on the map. A phone loads street names only for `namedTiles`, tile by tile. */
export function useMapLabels(namedTiles: Readonly<Ref<readonly MapTile[]>>) {
  const store = useGameStore()
  const areaRecords = shallowRef<readonly MapPlace[]>([])
  const streets = shallowRef<readonly MapLabel[]>([])
  const areas = computed(() => areaLabels(store.worldConfig, areaRecords.value))
  watch(i18n.global.locale, async (locale) => {
    await ensureNameTables(locale)
    triggerRef(areaRecords)
  })

  let isLeft = false
  onScopeDispose(() => {
    isLeft = true
  })

  async function loadCity() {
    const tiles = allTiles(store.worldConfig).map(({ key }) => key)
    void Promise.all(tiles.map(loadAreas)).then((lists) => {
      areaRecords.value = lists.flat()
    })
    streets.value = mergeStreets((await Promise.all(tiles.map(loadStreets))).flat())
  }

  const showKnown = () => {
    streets.value = mergeStreets(namedTiles.value.flatMap(({ key }) => recallStreets(key) ?? []))
  }

  let isLoading = false
  /** Loads the street names of the tiles in view, one file after the other. */
  async function loadNamed() {
    showKnown()
    if (isLoading) return
    isLoading = true
    const tried = new Set<string>()
    const next = () => namedTiles.value.find(({ key }) => !tried.has(key) && !recallStreets(key))
    for (let tile = next(); tile && !isLeft; tile = next()) {
      tried.add(tile.key)
      await loadStreets(tile.key)
      showKnown()
    }
    isLoading = false
  }

  // A generated city has no street names, and asking for its files would make its tiles.
  const hasNames = store.currentCity !== 'procedural'
  if (hasNames && isMobile()) {
    void loadCompactAreas().then((records) => {
      areaRecords.value = records
    })
    watch(namedTiles, loadNamed)
  } else if (hasNames) void loadCity()

  return { streets, areas }
}
