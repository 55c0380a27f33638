import { getCityConfig } from '@/core/cities'
import { GameConstants } from '@/core/GameConstants'
import type { ByCity } from '../workshop'
import { mapCityIds, sketchOf } from './landmarks'

/** London's two maps go out of date together: they have one sketch. */
export const byCity: Omit<ByCity, 'of'> = {
  names: [...new Set(mapCityIds.map(sketchOf))],
  /** The whole record but for its colours and names, and where the ground lies. Products show nothing else of it. */
  facts: (name) => [
    GameConstants.SCENE.GROUND_LEVEL_OFFSET,
    ...mapCityIds
      .filter((city) => sketchOf(city) === name)
      .map((city) => ({ ...getCityConfig(city), visuals: undefined, landmarks: undefined })),
  ],
}
