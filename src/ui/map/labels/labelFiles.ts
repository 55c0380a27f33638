import { buildType } from '@/core/build'
import { cityManager } from '@/core/CityManager'
import { isMobile } from '@/core/device/DevicePerformance'
import { fileAddress } from '@/core/fileAddress'
import { readJson } from '@/core/readText'
import { isArea, type MapLabel, type MapPlace, streetLabels } from './mapLabels'

/** Number of tiles whose street names a phone keeps in memory. */
const STREET_LABEL_CACHE_LIMIT = buildType === 'mobile' ? 24 : 96

// Labels by the address of their file. They are kept as long as the page is open, so that each file is read once.
const streets = new Map<string, readonly MapLabel[]>()
const areas = new Map<string, readonly MapPlace[]>()

/**
 * Reads a file of labels, or takes them from the cache. Resolves with an empty list if that fails, and tries again next
 * time.
 */
async function read<Item>(
  what: string,
  url: string,
  cache: Map<string, readonly Item[]>,
  itemsOf: (file: unknown) => readonly Item[],
): Promise<readonly Item[]> {
  const known = cache.get(url)
  if (known) return known
  try {
    const answer = await fetch(url, { priority: 'low' }) // pictures first: a city has hundreds of these files
    if (!answer.ok) return []
    const items = itemsOf(await readJson(answer))
    cache.set(url, items)
    return items
  } catch (error) {
    console.warn(`BigMap: failed to load ${what}`, error)
    return []
  }
}

const listOf = (value: unknown): readonly MapPlace[] => (Array.isArray(value) ? value : [])

const streetFile = (tileKey: string) => cityManager.getAssetPath('streets', `${tileKey}.json`)

export const loadStreets = (tileKey: string): Promise<readonly MapLabel[]> =>
  read(`street labels for ${tileKey}`, streetFile(tileKey), streets, (file) =>
    streetLabels(cityManager.getWorldFrame(), listOf(file)),
  )

/**
 * Returns the street names of a tile, if they are in the cache. A phone with a full cache drops those that were
 * recalled longest ago.
 */
export function recallStreets(tileKey: string): readonly MapLabel[] | undefined {
  const url = streetFile(tileKey)
  const known = streets.get(url)
  if (!known) return
  streets.delete(url)
  streets.set(url, known)
  if (isMobile() && streets.size > STREET_LABEL_CACHE_LIMIT) streets.delete([...streets.keys()][0])
  return known
}

/** Reads the areas of a file. Their outlines can be long and are dropped, only the number of points is kept. */
const areasIn = (file: unknown): MapPlace[] =>
  listOf((file as { areas?: unknown } | null)?.areas)
    .filter(isArea)
    .map(({ coordinates, ...area }) => ({ ...area, score: area.score ?? coordinates?.length }))

export const loadAreas = (tileKey: string): Promise<readonly MapPlace[]> =>
  read(`area labels for ${tileKey}`, cityManager.getAssetPath('places', `${tileKey}.json`), areas, areasIn)

/** Loads the areas of the whole city from one short file, which phones have. */
export function loadCompactAreas(): Promise<readonly MapPlace[]> {
  const city = cityManager.currentCity
  return read(`compact area labels for ${city}`, fileAddress(`map-labels/${city}.json`), areas, (file) =>
    (file as { schema?: unknown } | null)?.schema === 1 ? areasIn(file) : [],
  )
}
