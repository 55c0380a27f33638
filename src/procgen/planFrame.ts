import { PROCEDURAL_TILE_SIZE } from '@/core/proceduralTiles'
import type { RoadClass } from './records'
import { rngFor } from './seededRandom'

/** Metres. */
export const ROAD_WIDTHS: Readonly<Record<RoadClass, number>> = {
  trunk: 22,
  primary: 16,
  secondary: 13,
  residential: 8.5,
  service: 6,
}

/** From the quad of a cell, along the middles of its main roads, to its local streets. Metres. */
export const CELL_INSET = 28

/** From a block, along the middles of its streets, to the ground that its buildings may use. Metres. */
export const PLOT_INSET = 5.5

/** The step under a statue's plinth. Metres. */
export const PLINTH_BASE_HEIGHT = 0.45

/** A size drawn from a seed has no more tiles than this; a stored size may. */
const MAX_TILES = 288

export const tileSizeMeters = (): number => PROCEDURAL_TILE_SIZE

/** How large a city a seed gives when nothing else says so: a village, a town, or most often a city. */
export function dimensionsForSeed(seed: number): { tilesX: number; tilesY: number } {
  const random = rngFor(seed, 'dims')
  const kind = random()
  let tiles: number
  if (kind < 0.15) tiles = 1 + Math.floor(9 * random())
  else if (kind < 0.6) tiles = 16 + Math.floor(65 * random())
  else tiles = 100 + Math.floor(189 * random())
  const aspect = 0.55 + 1.25 * random()
  let tilesX = Math.max(1, Math.round(Math.sqrt(tiles * aspect)))
  let tilesY = Math.max(1, Math.round(tiles / tilesX))
  while (tilesX * tilesY > MAX_TILES) {
    if (tilesX >= tilesY) tilesX--
    else tilesY--
  }
  return { tilesX, tilesY }
}
