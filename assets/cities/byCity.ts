import { getCityConfig } from '@/core/cities'
import { GameConstants } from '@/core/GameConstants'
import type { ByCity } from '../builder'
import { mapCityIds, sketchOf } from './landmarks'

/** Both maps of London come from one sketch, so that they go out of date together. */
export const byCity: Omit<ByCity, 'of'> = {
  names: [...new Set(mapCityIds.map(sketchOf))],
  /**
   * All that a city's files show of the game's tables: the height of the ground, and the city's record without its
   * colours and landmark names.
   */
  facts: (name) => [
    GameConstants.SCENE.GROUND_LEVEL_OFFSET,
    ...mapCityIds
      .filter((city) => sketchOf(city) === name)
      .map((city) => ({ ...getCityConfig(city), visuals: undefined, landmarks: undefined })),
  ],
}
