import type { CSSProperties } from 'vue'
import { coverageHeatColor } from '@/core/GridCoverage'
import type { TileCoverage } from '@/state/coverage'

/** Looks of a tile, one for each fifth of its pigeons that was found. */
const HEATS = [0.3, 0.45, 0.6, 0.75, 0.9].map(
  (opacity, fifth): CSSProperties => ({ backgroundColor: coverageHeatColor((fifth + 0.5) / 5) ?? '', opacity }),
)

/**
 * CSS for the colour over a map tile, by the share of its pigeons that were found. Equal looks are the same object, so
 * that lists of them can be compared.
 */
export function coverageHeat({ hitPercentage }: Pick<TileCoverage, 'hitPercentage'>): CSSProperties | null {
  return hitPercentage > 0 ? HEATS[Math.min(4, Math.floor(hitPercentage * 5))] : null
}
