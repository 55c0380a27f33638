import { GameConstants } from '@/core/GameConstants'
import type { CityGrid } from '../CityGrid'
import { TERRAIN_HEIGHT } from '../Terrain'

type Raised = Pick<CityGrid, '_swoopOffset' | 'container' | 'gridSections' | 'streetLabels' | 'windsockManager'>

/** In a dive the city rises and the bird keeps its height. Heights are set, not moved, so that nothing drifts. */
export function raiseCity(city: Raised, offset: number): void {
  const change = offset - city._swoopOffset
  city._swoopOffset = offset
  if (city.container) city.container.position.y = GameConstants.SCENE.GROUND_LEVEL_OFFSET + offset
  for (const { terrain } of city.gridSections.values()) terrain.position.y = TERRAIN_HEIGHT + offset
  if (city.streetLabels) city.streetLabels.labelContainer.position.y = offset
  if (!change || !city.windsockManager) return
  // Each stands at a height of its own.
  for (const windsock of city.windsockManager.windsockList) windsock.position.y += change
}
