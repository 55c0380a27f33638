import { BoundedCache } from './boundedCache'
import { CityCells } from './CityCells'
import type { Polygon } from './geometry2d'
import type { CityGround } from './ground/CityGround'
import type { BuildingRecord, DataCenterSignSite, RealizedTile, StreetEntry, TreeEntry } from './records'
import { runSteps } from './steps'
import { growClumps } from './tiles/growClumps'
import {
  type PreviewFeatures,
  previewFeatures,
  type RoadPolyline,
  reachingFeatures,
  roadPolylines,
} from './tiles/planViews'
import { realizeTile } from './tiles/realizeTile'
import { chooseRooftops, type Rooftop } from './tiles/rooftops'
import { writeStreets } from './tiles/streetsFile'
import { gatherBuildings } from './tiles/tileBuildings'
import { parseTileKey, tileFrame } from './tiles/tileFrame'
import { plantTrees } from './tiles/treesFile'

/**
 * A whole city, derived from a seed and the ground that it stands on, tile by tile and in any order. Everything it
 * returns is shared and must not be changed. Positions are metres from the city's north-west corner; those in a tile's
 * data are metres from the tile's centre.
 */
export class CityPlan {
  readonly seed: number
  readonly tilesX: number
  readonly tilesY: number
  readonly tileSize: number
  readonly worldW: number
  readonly worldH: number

  protected readonly cells: CityCells
  readonly #tiles = new BoundedCache<RealizedTile>(64)
  readonly #tileBuildings = new BoundedCache<BuildingRecord[]>(12)
  readonly #tileTrees = new BoundedCache<TreeEntry[]>(12)

  constructor(
    seed: number,
    readonly ground: CityGround,
  ) {
    this.seed = seed >>> 0
    this.tilesX = ground.frame.tilesX
    this.tilesY = ground.frame.tilesY
    this.tileSize = ground.frame.tileSize
    this.worldW = this.tilesX * this.tileSize
    this.worldH = this.tilesY * this.tileSize
    this.cells = new CityCells(this.seed, ground)
  }

  /** Roof signs of the data-centre campuses whose buildings have been made so far. */
  get dataCenterSigns(): DataCenterSignSite[] {
    return [...this.cells.signs.values()]
  }

  realizeTile(gx: number, gz: number): RealizedTile {
    return this.#tiles.getOrMake(`${gx},${gz}`, () => realizeTile(gx, gz, this.cells))
  }

  getTileBuildings(gx: number, gz: number): BuildingRecord[] {
    return this.#tileBuildings.getOrMake(`${gx},${gz}`, () => runSteps(gatherBuildings(gx, gz, this.cells)))
  }

  /**
   * Does the work of `realizeTile`, `getTileBuildings` and `getTreesJson` in small steps, for the spare time between
   * frames. Afterwards these return at once.
   */
  *prepareTile(gx: number, gz: number): Generator<void, void> {
    for (const place of this.ground.cellsIn(tileFrame(gx, gz, this.tileSize))) {
      yield* this.cells.prepare(place)
      yield
    }
    this.realizeTile(gx, gz)
    yield
    yield* this.#tileBuildings.prepare(`${gx},${gz}`, () => gatherBuildings(gx, gz, this.cells))
    yield
    yield* this.#tileTrees.prepare(`${gx},${gz}`, () => this.#plantTrees(gx, gz))
  }

  /** The streets file of a tile, by a key such as "14_2003_5684". Empty for a tile outside the city. */
  getStreetsJson(tileKey: string): StreetEntry[] {
    const tile = parseTileKey(tileKey, this.ground.frame)
    return tile ? writeStreets(this.realizeTile(tile.gx, tile.gz), this.ground.frame, this.seed) : []
  }

  getTreesJson(tileKey: string): TreeEntry[] {
    const tile = parseTileKey(tileKey, this.ground.frame)
    if (!tile) return []
    const { gx, gz } = tile
    return this.#tileTrees.getOrMake(`${gx},${gz}`, () => runSteps(this.#plantTrees(gx, gz)))
  }

  /** The trees of a tile as the game shows them: clumps instead of single trees in the parks. */
  getGrovesJson(tileKey: string): TreeEntry[] {
    const tile = parseTileKey(tileKey, this.ground.frame)
    return tile ? growClumps(this.getTreesJson(tileKey), this.realizeTile(tile.gx, tile.gz), this.tileSize) : []
  }

  /** The best roofs of a tile for a bird to sit on. */
  getRooftopsJson(tileKey: string): Rooftop[] {
    const tile = parseTileKey(tileKey, this.ground.frame)
    return tile ? chooseRooftops(tile.gx, tile.gz, this.tileSize, this.getTileBuildings(tile.gx, tile.gz)) : []
  }

  #plantTrees(gx: number, gz: number) {
    return plantTrees(this.realizeTile(gx, gz), this.ground, this.seed)
  }

  getRoadPolylines(minX: number, minZ: number, maxX: number, maxZ: number): RoadPolyline[] {
    return roadPolylines(this.ground, { minX, minZ, maxX, maxZ })
  }

  getPreviewFeatures(minX: number, minZ: number, maxX: number, maxZ: number): PreviewFeatures {
    return previewFeatures(this.cells, { minX, minZ, maxX, maxZ })
  }

  /** Map features in a rectangle, including those of cells whose middle lies outside it. */
  getReachingFeatures(minX: number, minZ: number, maxX: number, maxZ: number): PreviewFeatures {
    return reachingFeatures(this.cells, { minX, minZ, maxX, maxZ })
  }

  getWaterPolys(minX: number, minZ: number, maxX: number, maxZ: number): Polygon[] {
    return this.ground.waterIn({ minX, minZ, maxX, maxZ }, 0).polys
  }

  waterSignedDist(x: number, z: number): number {
    return this.ground.waterSignedDist(x, z)
  }
  densityAt(x: number, z: number): number {
    return this.ground.densityAt(x, z)
  }
  parkFieldAt(x: number, z: number): number {
    return this.ground.parkFieldAt(x, z)
  }

  /** Density, park field and water (1 or 0) in the middle of a tile. */
  sampleTile(gx: number, gz: number): { density: number; park: number; water: 0 | 1 } {
    const x = (gx + 0.5) * this.tileSize
    const z = (gz + 0.5) * this.tileSize
    return {
      density: this.densityAt(x, z),
      park: this.parkFieldAt(x, z),
      water: this.waterSignedDist(x, z) < 0 ? 1 : 0,
    }
  }
}
