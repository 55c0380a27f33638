import type { CityConfig } from '@/core/cities/types'
import { GameConstants } from '@/core/GameConstants'
import { writeNumber } from '@/core/writeNumber'

/** Side of a section, in metres. */
const SECTION_SIZE = 100

/** Estimated number of pigeons in a city, such as "~670,000", in the way the player's device writes numbers. */
export function estimatedPigeons({ world: { bounds } }: CityConfig): string {
  const { min, max } = GameConstants.PIGEON.COUNT_RANGE
  const across = Math.ceil((bounds.max_x - bounds.min_x) / SECTION_SIZE)
  const down = Math.ceil((bounds.max_z - bounds.min_z) / SECTION_SIZE)
  const thousands = Math.ceil((across * down * (min + max)) / 2 / 1000)
  return `~${writeNumber(1000 * thousands)}`
}
