/*
 * Builds what one game needs to fly, draw and place its pigeons, and joins the parts through
 * shared objects and callbacks. The pigeon manager and the grid sections get the same
 * `allActivePigeons` array, so what one adds or removes the other sees. Sections ask the manager
 * for new pigeons, and the manager holds a reference back to the sections, which is set once both
 * exist.
 */
import type { GameContext } from '../context'
import type { GameWorld } from '../GameWorld'
import { GridSectionManager } from '../sections/GridSectionManager'
import { Flock } from './Flock'
import { MaterialManager } from './MaterialManager'
import { PigeonManager } from './PigeonManager'

/** Whoever draws, moves and counts the pigeons of a game. The sky is empty until the first sections are made. */
export function addPigeons(game: GameContext, world: GameWorld): void {
  const { belongings: mine, store, options, cooing, ending } = game
  const { scene, camera, models, cityGrid, playerManager, allActivePigeons, activeHtmlTexts } = world
  const materialManager = mine.keep(new MaterialManager())
  const pigeonManager = mine.keep(
    new PigeonManager({
      ...options,
      camera,
      store,
      ground: playerManager,
      allActivePigeons,
      activeHtmlTexts,
    }),
  )
  const flock = mine.keep(new Flock(scene, models.pigeon, materialManager.material, pigeonManager.sceneSettings))
  const gridSectionManager = mine.keep(
    new GridSectionManager({
      ...options,
      store,
      playerManager,
      allActivePigeons,
      createPigeonsForGridSectionCallback: (gx, gz) => pigeonManager.createPigeonsForGridSection(gx, gz),
      createSoulmateCallback: (gx, gz) => pigeonManager.createSoulmatePigeon(gx, gz),
    }),
  )
  // The hit code calls this as a bare function, without an object before it, so it can't rely on
  // `this`.
  pigeonManager.onSoulmateFound = ending.handleSoulmateFound
  pigeonManager.streetLabels = cityGrid.streetLabels
  pigeonManager.gridSectionManager = gridSectionManager
  if (options.gameMode === 'findEachOther') {
    pigeonManager.getClosestRemotePlayerGrid = cooing.getClosestRemotePlayerGrid
  }
  // Code that reads these parts from `world` finds them only from here on.
  Object.assign(world, { materialManager, flock, pigeonManager, gridSectionManager })
}
