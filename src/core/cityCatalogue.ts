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

/** A city as the menus list it. */
export interface CatalogueCity {
  key: CityId
  unlocked: boolean
  procedural: boolean
  tilesX: number
  tilesY: number
}

/** The shortest play times in which a city was completed, in seconds. `…At` are milliseconds since 1970. */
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

/** Whether a city was completed with any amount of clues. The dates mode doesn't count. */
export const isCityRecordCompleted = (record?: CompletionRecord | null): boolean =>
  Boolean(record?.completedAt || record?.playTime || record?.halfCluesPlayTime || record?.noCluesPlayTime)

/** Shortest play time in the dates mode with any amount of clues, in seconds. Null if it was never completed. */
export function bestDatesTime({ datesPlayTime, datesHalfCluesPlayTime, datesNoCluesPlayTime }: CompletionRecord = {}) {
  const times = [datesPlayTime, datesHalfCluesPlayTime, datesNoCluesPlayTime].filter((time) => time !== undefined)
  return times.length ? Math.min(...times) : null
}

/**
 * Whether the five main cities were completed, which unlocks generated ones. Always true on localhost without
 * `?lockProc`.
 */
export function isProceduralCityUnlocked(completed?: CompletedCities | null): boolean {
  const page = globalThis.location
  const isLocal = ['localhost', '127.0.0.1', '[::1]'].includes(page?.hostname)
  if (isLocal && !new URLSearchParams(page.search).has('lockProc')) return true
  return MAIN_CITIES.every((city) => isCityRecordCompleted(completed?.[city]))
}

/** Cities whose files came with the game. Null stands for all, since they are made on request. Phones can't do that. */
const carried = carriedCities ?? (phoneBridge() ? [] : null)

/** Whether the city's files came with the game. Those of London always do on an iPhone. */
export const isCityCarried = (city: CityId): boolean =>
  carried === null || carried.includes(city) || (city === 'london' && phoneBridge()?.platform === 'ios')

export const canDownloadCities = (): boolean =>
  buildType === 'mobile' && phoneBridge() !== null && CITY_PACK_BASE_URL !== ''

/** Whether a city can be neither played nor downloaded. For "procedural": whether that is so for all main cities. */
export const isCityMissing = (city: CityId): boolean =>
  city === 'procedural' ? MAIN_CITIES.every(isCityMissing) : !isCityCarried(city) && !canDownloadCities()

/** Returns the cities for the menus, in their order. Locked ones are included, since players can look at them. */
export function getSelectableCities(completed?: CompletedCities | null): CatalogueCity[] {
  const isPhone = buildType === 'mobile'
  const isOnlyCity = isCityMissing('procedural') // then it is unlocked for everybody
  return CITY_CATALOGUE.filter(
    ({ key, procedural }) => key !== 'london-abridged' && (!procedural || !isPhone || isOnlyCity),
  ).map((city) => ({
    ...city,
    unlocked: city.procedural ? isOnlyCity || isProceduralCityUnlocked(completed) : isPhone || isCityCarried(city.key),
  }))
}

/** City in which a player of this language starts: Paris for "fr-CA". */
export function defaultCityForLanguage(code?: string | null): CityId {
  const language = code?.toLowerCase().split(/[-_]/)[0]
  return language === 'fr' ? 'paris' : language === 'ja' ? 'tokyo' : 'london'
}
