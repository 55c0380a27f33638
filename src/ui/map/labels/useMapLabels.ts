import { computed, onScopeDispose, shallowRef, triggerRef, watch } from 'vue'
import { isMobile } from '@/core/device/DevicePerformance'
import { i18n } from '@/i18n/i18n'
import { ensureNameTables } from '@/i18n/places/nameTables'
import { useGameStore } from '@/state/store'
import { allTiles } from '../tilesInView'
import { loadAreas, loadCompactAreas, loadStreets, recallStreets } from './labelFiles'
import { areaLabels, type MapLabel, mergeStreets, type PlaceRecord } from './mapLabels'

/** From here on a phone names streets. */
const STREET_LABEL_MIN_ZOOM = 3.4

/** The names on the map. A phone reads those of the streets tile by tile, as they come into view. */
export function useMapLabels() {
  const store = useGameStore()
  const areaRecords = shallowRef<readonly PlaceRecord[]>([])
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

  let wanted: readonly string[] = []
  let isLoading = false

  const showKnown = () => {
    streets.value = mergeStreets(wanted.flatMap((key) => recallStreets(key) ?? []))
  }

  /** One file after the other. */
  async function loadWanted() {
    if (isLoading) return
    isLoading = true
    const tried = new Set<string>()
    const next = () => wanted.find((key) => !tried.has(key) && !recallStreets(key))
    for (let key = next(); key && !isLeft; key = next()) {
      tried.add(key)
      await loadStreets(key)
      showKnown()
    }
    isLoading = false
  }

  // The streets of a generated city have no names, and each file would make a tile.
  const hasNames = store.currentCity !== 'procedural'
  if (hasNames && isMobile()) {
    void loadCompactAreas().then((records) => {
      areaRecords.value = records
    })
  } else if (hasNames) void loadCity()

  return {
    streets,
    areas,
    /** The tiles in view have changed. */
    follow(tileKeys: readonly string[], zoom: number) {
      if (!hasNames || !isMobile()) return
      wanted = zoom > STREET_LABEL_MIN_ZOOM ? tileKeys : []
      showKnown()
      void loadWanted()
    },
  }
}
