import { GameConstants } from './GameConstants'
import { sectionKey, type WorldFrame } from './tileMaths'

// Pigeons live and are counted in sections of 100 by 100 units. Their grid doesn't match that of the tiles.

/** Extent of a world in units. A point at a maximum lies outside. */
export interface WorldBounds {
  min_x: number
  max_x: number
  min_z: number
  max_z: number
}

/** A rectangle of sections. The maxima are part of it. */
export interface SectionRange {
  minGX: number
  maxGX: number
  minGZ: number
  maxGZ: number
}

/** Pigeons of a section that somebody has visited. */
export interface SectionHitRecord {
  totalPigeons: number
  pigeonsHit: number
}

export interface Coverage {
  totalHits: number
  totalPigeons: number
  /** Share of the pigeons that have been found, 0 to 1. */
  ratio: number
  /** Whether every section has been visited and every pigeon found. */
  isComplete: boolean
  visitedSections: number
  totalSections: number
  /** Whether any section has been visited. */
  hasData: boolean
}

/**
 * How many pigeons live in a section, 10 to 30. It depends on the key alone: the same in every game, every city and on
 * every player's machine.
 */
export function sectionPigeonCount(key: string): number {
  let hash = 0
  for (let i = 0; i < key.length; i++) hash = (hash * 31 + key.charCodeAt(i)) | 0
  return 10 + (Math.abs(hash) % 21)
}

export function gridRangeForBounds(bounds: WorldBounds, size = GameConstants.GRID.POINT_WIDTH): SectionRange {
  return {
    minGX: Math.floor(bounds.min_x / size),
    maxGX: Math.floor((bounds.max_x - 1) / size),
    minGZ: Math.floor(bounds.min_z / size),
    maxGZ: Math.floor((bounds.max_z - 1) / size),
  }
}

/** Returns the sections of a tile. A section across the edge of two tiles belongs to both. */
export function gridRangeForTile(
  { baseTileX, baseTileY, tileSize }: Omit<WorldFrame, 'zoom'>,
  tileX: number,
  tileY: number,
  size = GameConstants.GRID.POINT_WIDTH,
): SectionRange {
  const min_x = (tileX - baseTileX) * tileSize
  const min_z = (tileY - baseTileY) * tileSize
  return gridRangeForBounds({ min_x, max_x: min_x + tileSize, min_z, max_z: min_z + tileSize }, size)
}

/** Sums up the sections of a range. Those that nobody has visited count with all their pigeons, none of them found. */
export function aggregateCoverage({
  minGX,
  maxGX,
  minGZ,
  maxGZ,
  gridHitData,
}: SectionRange & { gridHitData: ReadonlyMap<string, SectionHitRecord> }): Coverage {
  let totalHits = 0
  let totalPigeons = 0
  let visitedSections = 0
  let missing = false
  for (let gx = minGX; gx <= maxGX; gx++) {
    for (let gz = minGZ; gz <= maxGZ; gz++) {
      const key = sectionKey(gx, gz)
      const visited = gridHitData.get(key)
      if (visited && visited.totalPigeons > 0) {
        visitedSections++
        totalHits += visited.pigeonsHit
        totalPigeons += visited.totalPigeons
        if (visited.pigeonsHit < visited.totalPigeons) missing = true
      } else {
        totalPigeons += sectionPigeonCount(key) // quicker than a table of 57,000 sections
        missing = true
      }
    }
  }
  const hasData = visitedSections > 0
  return {
    totalHits,
    totalPigeons,
    ratio: totalPigeons > 0 ? totalHits / totalPigeons : 0,
    isComplete: hasData && !missing,
    visitedSections,
    totalSections: (maxGX - minGX + 1) * (maxGZ - minGZ + 1),
    hasData,
  }
}

/** Formats a coverage in percent. It reads "100.0%" only when it is complete. */
export function formatCoveragePercent({
  ratio,
  isComplete,
  decimals = 1,
}: Pick<Coverage, 'ratio' | 'isComplete'> & { decimals?: number }): string {
  const percent = isComplete ? 100 : Math.min(100 * ratio, 100 - 10 ** -decimals)
  return `${percent.toFixed(decimals)}%`
}

/** Colours of map tiles, from pale to dark red. Each is for ratios up to `below`. */
const HEAT = [
  { below: 0.2, rgb: '255, 200, 200', alpha: 0.4 },
  { below: 0.4, rgb: '255, 150, 150', alpha: 0.5 },
  { below: 0.6, rgb: '220, 100, 100', alpha: 0.6 },
  { below: 0.8, rgb: '180, 50, 50', alpha: 0.7 },
  { below: Infinity, rgb: '140, 20, 20', alpha: 0.8 },
]

/** Colour of a map tile for a ratio of found pigeons. Null where none has been found. */
export function coverageHeatColor(ratio: number, alphaBoost = 0): string | null {
  const heat = ratio === 0 ? undefined : HEAT.find(({ below }) => ratio < below)
  return heat ? `rgba(${heat.rgb}, ${heat.alpha + alphaBoost})` : null
}
