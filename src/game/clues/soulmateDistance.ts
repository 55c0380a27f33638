import { GameConstants } from '@/core/GameConstants'
import type { GameStore } from '@/state/store'
import type { Flat } from './bearingBias'
import { ClueGenerator } from './ClueGenerator'

export type Search = Pick<GameStore, 'hasFoundSoulmate' | 'cluesEnabled' | 'soulmateGridSection' | 'player'>

/** True if clues and fog may hint at the soulmate. */
export const hasHints = ({ hasFoundSoulmate, cluesEnabled }: Search): boolean => !hasFoundSoulmate && cluesEnabled

/** Call once per frame: records the distance, so that pigeons can say whether the player comes closer. */
export function recordSoulmateDistance(search: Search, soulmate: Flat | undefined): void {
  const distance = hasHints(search) ? soulmateDistance(search, soulmate) : null
  if (distance !== null) ClueGenerator.recordDistanceSample(distance)
}

/** Distance to the soulmate in grid sections; null while its section is unknown. */
export function soulmateDistance({ player, soulmateGridSection: section }: Search, soulmate?: Flat): number | null {
  if (!section) return null
  const { x, z } = player.position
  const { POINT_WIDTH: width } = GameConstants.GRID
  if (soulmate) return Math.hypot(soulmate.x - x, soulmate.z - z) / width
  return Math.hypot(section.x - Math.floor(x / width), section.z - Math.floor(z / width))
}
