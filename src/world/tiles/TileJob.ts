import type { City } from '../City'
import type { TileSection, TileTurn } from '../tileSection'

/** One load of one section. */
export interface TileJob {
  readonly section: TileSection
  /** False once the section has left. If it has come back since, another job loads it. */
  isWanted(): boolean
  turn: TileTurn
}

export function createTileJob(city: Pick<City, 'gridSections' | 'finalizeQueue'>, section: TileSection): TileJob {
  const { gx, gz } = section
  const isWanted = () => city.gridSections.get(`${gx},${gz}`) === section
  return {
    section,
    isWanted,
    // No `async`: that would put the work off until after the queue has read the clock.
    turn: () =>
      new Promise((resolve) =>
        city.finalizeQueue.add({ gx, gz, isSeen: section.loaded, start: () => resolve(isWanted()) }),
      ),
  }
}
