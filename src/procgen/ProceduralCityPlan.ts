import { CityPlan } from './CityPlan'
import { cellKey } from './cells/cell'
import { SeedGround } from './ground/SeedGround'
import { chooseCampusCells } from './landmarks/campuses'
import { chooseStatueCell, findStatueSite, onTile, type StatueSite } from './landmarks/centralStatue'
import { placeMinorStatues } from './landmarks/minorStatues'
import { dimensionsForSeed, PLINTH_BASE_HEIGHT } from './planFrame'

/** A statue that stands on a plinth in a park. */
export interface MinorStatueSite extends StatueSite {
  /** Number of the model, 1 to 4. */
  pose: number
  /** Height of the statue without its plinth, metres. */
  height: number
  /** Heading of the statue, whole degrees. */
  rotation: number
  /** Height of the plinth's top above the ground, metres. */
  plinthTop: number
}

/** A city generated from one seed, with its statues and data-centre campuses. It is the same on every machine. */
export class ProceduralCityPlan extends CityPlan {
  static dimensionsForSeed = dimensionsForSeed

  declare readonly ground: SeedGround
  readonly #statueSite: StatueSite | null

  /** A saved game gives the size of its city in tiles. Without it the seed decides the size. */
  constructor(seed: number, tilesX: number | null = null, tilesY: number | null = null) {
    const size = tilesX && tilesY ? { tilesX, tilesY } : dimensionsForSeed(seed)
    const ground = new SeedGround(seed >>> 0, size.tilesX, size.tilesY)
    super(seed, ground)

    const { cells } = this
    const { sites } = cells
    const statueCell = chooseStatueCell(ground)
    sites.statueCell = statueCell
    sites.dataCenterKeys = new Set(chooseCampusCells(ground, statueCell).map(cellKey))
    this.#statueSite = findStatueSite(statueCell, ground, cells)
    sites.minorStatues = placeMinorStatues(ground, cells, this.#statueSite)
    cells.forget()
  }

  /** Where the great statue stands. Null when no place is far enough from the water. */
  getStatueSite(): StatueSite | null {
    return this.#statueSite
  }

  getMinorStatueSites(): MinorStatueSite[] {
    return this.cells.sites.minorStatues.map(({ x, z, pose, height, rotation, plinthHeight }) => ({
      ...onTile({ x, z }, this.ground.frame),
      pose,
      height,
      rotation,
      plinthTop: PLINTH_BASE_HEIGHT + plinthHeight,
    }))
  }
}
