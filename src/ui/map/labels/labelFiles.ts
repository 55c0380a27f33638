import { buildType } from '@/core/build'
import { cityManager } from '@/core/CityManager'
import { isMobile } from '@/core/device/DevicePerformance'
import { fileAddress } from '@/core/fileAddress'
import { readJson } from '@/core/readText'
import { isArea, type MapLabel, type MapPlace, streetLabels } from './mapLabels'

/** Tiles whose streets a phone remembers. */
const STREET_LABEL_CACHE_LIMIT = buildType === 'mobile' ? 24 : 96

// As long as the page lives: a map that is opened again asks for nothing.
const streets = new Map<string, readonly MapLabel[]>()
const areas = new Map<string, readonly MapPlace[]>()

/** Never fails: what can't be read is asked for again the next time. */
async function read<Item>(
  what: string,
  url: string,
  cache: Map<string, readonly Item[]>,
  itemsOf: (file: unknown) => readonly Item[],
): Promise<readonly Item[]> {
  const known = cache.get(url)
  if (known) return known
  try {
    const answer = await fetch(url, { priority: 'low' }) // the pictures first: a city has hundreds of these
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

/** Those that are known already: they have been in view just now, and are the last to be forgotten. */
export function recallStreets(tileKey: string): readonly MapLabel[] | undefined {
  const url = streetFile(tileKey)
  const known = streets.get(url)
  if (!known) return
  streets.delete(url)
  streets.set(url, known)
  if (isMobile() && streets.size > STREET_LABEL_CACHE_LIMIT) streets.delete([...streets.keys()][0])
  return known
}

/** Their outlines can be long, and only their length counts. */
const areasIn = (file: unknown): MapPlace[] =>
  listOf((file as { areas?: unknown } | null)?.areas)
    .filter(isArea)
    .map(({ coordinates, ...area }) => ({ ...area, score: area.score ?? coordinates?.length }))

export const loadAreas = (tileKey: string): Promise<readonly MapPlace[]> =>
  read(`area labels for ${tileKey}`, cityManager.getAssetPath('places', `${tileKey}.json`), areas, areasIn)

/** Phones have all areas of a city in one short file. */
export function loadCompactAreas(): Promise<readonly MapPlace[]> {
  const city = cityManager.currentCity
  return read(`compact area labels for ${city}`, fileAddress(`map-labels/${city}.json`), areas, (file) =>
    (file as { schema?: unknown } | null)?.schema === 1 ? areasIn(file) : [],
  )
}
