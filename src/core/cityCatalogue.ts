import { phoneBridge } from '@/host/phoneBridge'
import { buildType } from './build'
import { carriedCities } from './carried'
import { cityConfigs } from './cities'
import type { CityId } from './cities/types'

declare global {
  interface ImportMetaEnv {
    /** Address of the folder on the content server that has one folder for each city. Only phones download cities. */
    readonly VITE_CITY_PACKS?: string
  }
}

export const CITY_PACK_BASE_URL = import.meta.env.VITE_CITY_PACKS ?? ''

/** What the menus list. */
export interface CatalogueCity {
  key: CityId
  unlocked: boolean
  procedural: boolean
  tilesX: number
  tilesY: number
}

/** Endings of one city. Times of day are milliseconds since 1970, play times seconds; the best one stays. */
export interface CompletionRecord {
  completedAt?: number
  playTime?: number
  halfCluesPlayTime?: number
  noCluesPlayTime?: number
  datesCompletedAt?: number
  datesPlayTime?: number
  datesHalfCluesPlayTime?: number
  datesNoCluesPlayTime?: number
}

export type CompletedCities = Partial<Record<string, CompletionRecord>>

export const MAIN_CITIES = ['london', 'amsterdam', 'paris', 'nyc', 'tokyo'] as const satisfies CityId[]

export const CITY_CATALOGUE: readonly CatalogueCity[] = (
  ['london-abridged', ...MAIN_CITIES, 'procedural'] as const
).map((key) => {
  const { tilesX, tilesY } = cityConfigs[key].validation
  return { key, unlocked: true, procedural: key === 'procedural', tilesX, tilesY }
})

/** The dates mode has seals of its own and does not count. */
export const isCityRecordCompleted = (record?: CompletionRecord | null): boolean =>
  Boolean(record?.completedAt || record?.playTime || record?.halfCluesPlayTime || record?.noCluesPlayTime)

/** With any amount of clues. */
export function bestDatesTime({ datesPlayTime, datesHalfCluesPlayTime, datesNoCluesPlayTime }: CompletionRecord = {}) {
  const times = [datesPlayTime, datesHalfCluesPlayTime, datesNoCluesPlayTime].filter((time) => time !== undefined)
  return times.length ? Math.min(...times) : null
}

/** Generated cities are the reward for the five main ones. Developers have them at once, unless they ask for the lock. */
export function isProceduralCityUnlocked(completed?: CompletedCities | null): boolean {
  const page = globalThis.location
  const isLocal = ['localhost', '127.0.0.1', '[::1]'].includes(page?.hostname)
  if (isLocal && !new URLSearchParams(page.search).has('lockProc')) return true
  return MAIN_CITIES.every((city) => isCityRecordCompleted(completed?.[city]))
}

/** Null: all of them. Nobody makes them on a phone. */
const carried = carriedCities ?? (phoneBridge() ? [] : null)

/** Its files came with the game. Those of London always do on an iPhone. */
export const isCityCarried = (city: CityId): boolean =>
  carried === null || carried.includes(city) || (city === 'london' && phoneBridge()?.platform === 'ios')

export const canDownloadCities = (): boolean =>
  buildType === 'mobile' && phoneBridge() !== null && CITY_PACK_BASE_URL !== ''

/** Neither in the game nor to be had. The generated city stands for all real ones: are they all missing? */
export const isCityMissing = (city: CityId): boolean =>
  city === 'procedural' ? MAIN_CITIES.every(isCityMissing) : !isCityCarried(city) && !canDownloadCities()

/** What the menus list, in their order. A city that is not there yet can be looked at. */
export function getSelectableCities(completed?: CompletedCities | null): CatalogueCity[] {
  const isPhone = buildType === 'mobile'
  const isOnlyCity = isCityMissing('procedural') // then everybody may play it
  return CITY_CATALOGUE.filter(
    ({ key, procedural }) => key !== 'london-abridged' && (!procedural || !isPhone || isOnlyCity),
  ).map((city) => ({
    ...city,
    unlocked: city.procedural ? isOnlyCity || isProceduralCityUnlocked(completed) : isPhone || isCityCarried(city.key),
  }))
}

/** Where a player of this language would like to start: "fr-CA" in Paris. */
export function defaultCityForLanguage(code?: string | null): CityId {
  const language = code?.toLowerCase().split(/[-_]/)[0]
  return language === 'fr' ? 'paris' : language === 'ja' ? 'tokyo' : 'london'
}
