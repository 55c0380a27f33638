import { computed, onScopeDispose, type Ref, shallowRef } from 'vue'
import { buildType } from '@/core/build'
import { cityManager } from '@/core/CityManager'
import { getCityConfig } from '@/core/cities'
import type { CityId } from '@/core/cities/types'
import { isCityCarried } from '@/core/cityCatalogue'
import { readJson } from '@/core/readText'
import { tileKey } from '@/core/tileMaths'
import { writeNumber } from '@/core/writeNumber'

/** Files loaded at the same time. Browsers allow six for each server, and the globe and its bird need some too. */
const FILES_AT_ONCE = 3

/** Streets of the cities that have been counted. 0 if no file of the city held a street. */
const streetCounts = new Map<CityId, number>()

/**
 * Text with the number of streets of a city, "..." until they are counted. Each city is counted once, from one file for
 * each tile, and only while it is in view. Null where streets aren't counted.
 */
export function useStreetCount(city: CityId): Readonly<Ref<string | null>> {
  const isCounted = buildType !== 'mobile' && city !== 'procedural' && isCityCarried(city)
  const count = shallowRef(streetCounts.get(city))
  const leaving = new AbortController()

  async function loadCityCount() {
    try {
      count.value = await countStreets(city, leaving.signal)
      streetCounts.set(city, count.value)
    } catch (error) {
      if (!leaving.signal.aborted) console.warn('Could not load street counts:', error)
    }
  }
  if (isCounted && count.value === undefined) void loadCityCount()
  onScopeDispose(() => leaving.abort())

  return computed(() => {
    if (!isCounted) return null
    return count.value ? `~${writeNumber(100 * Math.ceil(count.value / 100))}` : '...'
  })
}

/** Counts the streets of a city. One that crosses several tiles counts once. */
export async function countStreets(city: CityId, signal: AbortSignal): Promise<number> {
  const { zoomLevel, tileBounds } = getCityConfig(city).osm
  const files: string[] = []
  for (let y = tileBounds.minY; y <= tileBounds.maxY; y++) {
    for (let x = tileBounds.minX; x <= tileBounds.maxX; x++) {
      files.push(cityManager.getAssetPathForCity(city, 'streets', `${tileKey(zoomLevel, x, y)}.json`))
    }
  }
  const streets = new Set<unknown>()
  while (files.length) {
    signal.throwIfAborted()
    const lists = await Promise.all(files.splice(0, FILES_AT_ONCE).map((file) => readStreets(file, signal)))
    for (const { osm_id } of lists.flat()) streets.add(osm_id)
  }
  return streets.size
}

/** Reads the streets of one tile. A tile without a file has none. */
async function readStreets(file: string, signal: AbortSignal): Promise<{ osm_id: unknown }[]> {
  const answer = await fetch(file, { signal, priority: 'low' }).catch(() => null)
  const list = answer?.ok ? await readJson(answer) : null
  return Array.isArray(list) ? list : []
}
