import { PROCEDURAL_TILE_SIZE } from '@/core/proceduralTiles'
import type { RoadClass } from './records'
import { rngFor } from './seededRandom'

/** Widths of roads, metres. */
export const ROAD_WIDTHS: Readonly<Record<RoadClass, number>> = {
  trunk: 22,
  primary: 16,
  secondary: 13,
  residential: 8.5,
  service: 6,
}

/** Distance from the quad of a cell, which runs along the middles of its main roads, to its local streets, metres. */
export const CELL_INSET = 28

/** Distance from the outline of a block, which runs along the middles of its streets, to its plot, metres. */
export const PLOT_INSET = 5.5

/** Height of the step under a statue's plinth, metres. */
export const PLINTH_BASE_HEIGHT = 0.45

/** Most tiles of a city whose size comes from its seed. A stored size may exceed it. */
const MAX_TILES = 288

export const tileSizeMeters = (): number => PROCEDURAL_TILE_SIZE

/** Size in tiles of the city that a seed gives: a village, a town or a large city. */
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
