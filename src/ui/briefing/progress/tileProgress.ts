import { cityConfigs } from '@/core/cities'
import type { CityId } from '@/core/cities/types'
import { aggregateCoverage, coverageHeatColor, gridRangeForTile } from '@/core/GridCoverage'
import { expandGridHitData, type SaveRecord } from '@/state/saves/record'

/** Small map of a saved game, with one colour for each tile. */
export interface TileGrid {
  tilesX: number
  tilesY: number
  /** CSS colours by the share of pigeons found, row by row from the north-west. Null where none was found. */
  colors: (string | null)[]
}

/**
 * Makes the small map of a saved game. Null for old games that lack the hits by section, or the size of their generated
 * city.
 */
export function tileGridOf(city: CityId, payload: Partial<SaveRecord>): TileGrid | null {
  const { world, validation } = cityConfigs[city]
  const size = city === 'procedural' ? payload.proceduralCity : validation
  if (!payload.gridHitData || !size) return null
  const { tilesX, tilesY } = size
  return { tilesX, tilesY, colors: computeTileProgressColors(payload, world.tileSize, tilesX, tilesY) }
}

/**
 * Colours each tile by the share of its pigeons that were found. Those in unvisited sections count too, so a tile with
 * one busy corner stays pale.
 */
export function computeTileProgressColors(
  { gridHitData = {} }: Partial<SaveRecord>,
  tileSize: number,
  tilesX: number,
  tilesY: number,
): (string | null)[] {
  const hits = expandGridHitData(gridHitData)
  return Array.from({ length: tilesX * tilesY }, (_, i) => {
    const tile = gridRangeForTile({ baseTileX: 0, baseTileY: 0, tileSize }, i % tilesX, Math.floor(i / tilesX))
    return coverageHeatColor(aggregateCoverage({ ...tile, gridHitData: hits }).ratio, 0.2)
  })
}
