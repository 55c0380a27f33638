import type { CSSProperties } from 'vue'
import { coverageHeatColor } from '@/core/GridCoverage'
import type { TileCoverage } from '@/state/coverage'

/** One for each fifth. */
const HEATS = [0.3, 0.45, 0.6, 0.75, 0.9].map(
  (opacity, fifth): CSSProperties => ({ backgroundColor: coverageHeatColor((fifth + 0.5) / 5) ?? '', opacity }),
)

/** What lies over a tile of a map, from its found pigeons: always the same object for the same look. */
export function coverageHeat({ hitPercentage }: Pick<TileCoverage, 'hitPercentage'>): CSSProperties | null {
  return hitPercentage > 0 ? HEATS[Math.min(4, Math.floor(hitPercentage * 5))] : null
}
