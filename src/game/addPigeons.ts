/*
 * Builds what a game needs for its pigeons and links the parts to one another. The pigeon manager
 * and the grid sections work on the same `allActivePigeons` array, so neither may be given a copy.
 * Sections reach the pigeon manager through callbacks, while it gets the sections by assignment,
 * because it is constructed before they exist.
 */
import type { GameContext } from './context'
import type { GameWorld } from './GameWorld'
import { Flock } from './pigeons/Flock'
import { MaterialManager } from './pigeons/MaterialManager'
import type { Pigeon } from './pigeons/Pigeon'
import { PigeonManager } from './pigeons/PigeonManager'
import { GridSectionManager } from './sections/GridSectionManager'
import { cleanupAllHtmlTexts, type HtmlTextEntry } from './texts/HtmlTextRenderer'

type Surroundings = Pick<GameWorld, 'scene' | 'camera' | 'models' | 'cityGrid' | 'playerManager'>

/** Creates all that draws, moves and counts the pigeons of a game. The grid sections create the pigeons later. */
export function addPigeons(game: GameContext, { scene, camera, models, cityGrid, playerManager }: Surroundings) {
  const { disposables, store, options, cooing, ending } = game
  const allActivePigeons: Pigeon[] = []
  const activeHtmlTexts: HtmlTextEntry[] = []
  // Registered before the managers, so that with disposal in reverse order the texts are cleaned
  // up after the pigeon manager that shares this array.
  disposables.onDispose(() => cleanupAllHtmlTexts(activeHtmlTexts))
  const materialManager = disposables.keep(new MaterialManager())
  const pigeonManager = disposables.keep(
    new PigeonManager({
      ...options,
      camera,
      store,
      ground: playerManager,
      allActivePigeons,
      activeHtmlTexts,
    }),
  )
  const flock = disposables.keep(new Flock(scene, models.pigeon, materialManager.material, pigeonManager.sceneSettings))
  const gridSectionManager = disposables.keep(
    new GridSectionManager({
      ...options,
      store,
      playerManager,
      allActivePigeons,
      createPigeonsForGridSectionCallback: (gx, gz) => pigeonManager.createPigeonsForGridSection(gx, gz),
      createSoulmateCallback: (gx, gz) => pigeonManager.createSoulmatePigeon(gx, gz),
    }),
  )
  pigeonManager.onSoulmateFound = ending.handleSoulmateFound
  pigeonManager.streetLabels = cityGrid.streetLabels
  pigeonManager.gridSectionManager = gridSectionManager
  // Only here do clues lead to another player; in the other mode they take the section from
  // `store.soulmateGridSection`.
  if (options.gameMode === 'findEachOther') {
    pigeonManager.getClosestRemotePlayerGrid = cooing.getClosestRemotePlayerGrid
  }
  return { materialManager, pigeonManager, flock, gridSectionManager, allActivePigeons, activeHtmlTexts }
}
