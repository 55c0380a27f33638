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

/** In the order of the table. */
export const getCityIds = (): CityId[] => Object.keys(cityConfigs) as CityId[]

export const isCityId = (id: string): id is CityId => Object.hasOwn(cityConfigs, id)

/** Always a usable record: London's small map stands in for a city that is not known. */
export function getCityConfig(id: string): CityConfig {
  if (isCityId(id)) return cityConfigs[id]
  console.warn(`City config not found for: ${id}, falling back to london-abridged`)
  return cityConfigs['london-abridged']
}

/** The name on the map, or undefined for what is no landmark of this city. `osmRef`: "way/4002". */
export function getLandmarkOnMap(city: CityId, osmRef?: string | null): string | undefined {
  const { landmarks } = getCityConfig(city)
  return osmRef && Object.hasOwn(landmarks, osmRef) ? landmarks[osmRef] : undefined
}

/** Puts a newly generated city in the table, for every reader to see. The caller may go on writing into the record. */
export function setProceduralCityConfig(seed: number, tilesX: number, tilesY: number): CityConfig {
  cityConfigs.procedural = deriveCityConfig(buildProceduralCityConfig(seed, tilesX, tilesY))
  return cityConfigs.procedural
}
