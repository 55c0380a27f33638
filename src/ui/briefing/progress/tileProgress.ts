import { cityConfigs } from '@/core/cities'
import type { CityId } from '@/core/cities/types'
import { aggregateCoverage, coverageHeatColor, gridRangeForTile } from '@/core/GridCoverage'
import { expandGridHitData, type SaveRecord } from '@/state/saves/record'

/** A saved game's city in small. */
export interface TileGrid {
  tilesX: number
  tilesY: number
  /** Row by row from the north-west: how much was found there, or nothing yet. */
  colors: (string | null)[]
}

/** Null when an old game doesn't know where it has been, or what its city was made from. */
export function tileGridOf(city: CityId, payload: Partial<SaveRecord>): TileGrid | null {
  const { world, validation } = cityConfigs[city]
  const size = city === 'procedural' ? payload.proceduralCity : validation
  if (!payload.gridHitData || !size) return null
  const { tilesX, tilesY } = size
  return { tilesX, tilesY, colors: computeTileProgressColors(payload, world.tileSize, tilesX, tilesY) }
}

/** Pigeons that nobody has seen yet count too: a tile with one busy corner stays pale. */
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
