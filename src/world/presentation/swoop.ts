import { GameConstants } from '@/core/GameConstants'
import type { CityState } from '../CityState'
import { TERRAIN_HEIGHT } from '../levels'

type Raised = Pick<CityState, '_swoopOffset' | 'container' | 'gridSections' | 'tenants'>

/** In a dive the city rises and the bird keeps its height. Heights are set, not moved, so that nothing drifts. */
export function raiseCity(city: Raised, lift: number): void {
  const change = lift - city._swoopOffset
  city._swoopOffset = lift
  if (city.container) city.container.position.y = GameConstants.SCENE.GROUND_LEVEL_OFFSET + lift
  for (const { terrain } of city.gridSections.values()) terrain.position.y = TERRAIN_HEIGHT + lift
  if (change) city.tenants.raise(lift, change)
}
