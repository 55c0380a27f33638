import type { City } from '../City'
import type { TileSection, TileTurn } from '../tileSection'

/** The loading of a section. */
export interface TileJob {
  readonly section: TileSection
  /** False once the section is removed. If it has been created again since, another job loads it. */
  isWanted(): boolean
  turn: TileTurn
}

export function createTileJob(city: Pick<City, 'gridSections' | 'finalizeQueue'>, section: TileSection): TileJob {
  const { gx, gz } = section
  const isWanted = () => city.gridSections.get(`${gx},${gz}`) === section
  return {
    section,
    isWanted,
    // Not `async`: that would delay the work until after the queue has measured its time.
    turn: () =>
      new Promise((resolve) =>
        city.finalizeQueue.add({ gx, gz, isSeen: section.loaded, start: () => resolve(isWanted()) }),
      ),
  }
}
