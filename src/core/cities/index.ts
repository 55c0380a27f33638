import { amsterdam } from './amsterdam'
import { deriveCityConfig } from './derive'
import { london, londonAbridged } from './london'
import { nyc } from './nyc'
import { paris } from './paris'
import { buildProceduralCityConfig } from './procedural'
import { tokyo } from './tokyo'
import type { CityConfig, CityId } from './types'

/** Every city that can be played. The generated one is a placeholder until a seed has been chosen. */
export const cityConfigs: Record<CityId, CityConfig> = {
  'london-abridged': deriveCityConfig(londonAbridged),
  london: deriveCityConfig(london),
  nyc: deriveCityConfig(nyc),
  paris: deriveCityConfig(paris),
  tokyo: deriveCityConfig(tokyo),
  amsterdam: deriveCityConfig(amsterdam),
  procedural: deriveCityConfig(buildProceduralCityConfig(0, 6, 6)),
}

/** Ids of all cities, in the order of `cityConfigs`. */
export const getCityIds = (): CityId[] => Object.keys(cityConfigs) as CityId[]

export const isCityId = (id: string): id is CityId => Object.hasOwn(cityConfigs, id)

/** Returns the configuration of a city, or that of London's small map if the id is unknown. */
export function getCityConfig(id: string): CityConfig {
  if (isCityId(id)) return cityConfigs[id]
  console.warn(`City config not found for: ${id}, falling back to london-abridged`)
  return cityConfigs['london-abridged']
}

/** Name of a landmark by its reference, "way/4002". Undefined if the city has no such landmark. */
export function getLandmarkOnMap(city: CityId, osmRef?: string | null): string | undefined {
  const { landmarks } = getCityConfig(city)
  return osmRef && Object.hasOwn(landmarks, osmRef) ? landmarks[osmRef] : undefined
}

/** Puts the configuration of a newly generated city into `cityConfigs`. The caller may still change the record. */
export function setProceduralCityConfig(seed: number, tilesX: number, tilesY: number): CityConfig {
  cityConfigs.procedural = deriveCityConfig(buildProceduralCityConfig(seed, tilesX, tilesY))
  return cityConfigs.procedural
}
