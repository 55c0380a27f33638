import type { CityGrid } from '../CityGrid'
import type { TileTurn } from '../features'
import type { GridSection } from '../gridSection'

/** One load of one cell. */
export interface TileJob {
  readonly section: GridSection
  /** False once the cell has left. If it has come back since, another job loads it. */
  isWanted(): boolean
  turn: TileTurn
}

export function createTileJob(city: Pick<CityGrid, 'gridSections' | 'finalizeQueue'>, section: GridSection): TileJob {
  const { gx, gz } = section
  const isWanted = () => city.gridSections.get(`${gx},${gz}`) === section
  return {
    section,
    isWanted,
    // No `async`: that would put the work off until after the queue has read the clock.
    turn: () => new Promise((resolve) => city.finalizeQueue.add({ gx, gz, start: () => resolve(isWanted()) })),
  }
}
