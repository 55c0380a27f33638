import { GameConstants } from '@/core/GameConstants'
import type { GameStore } from '@/state/store'
import type { Flat } from './bearingBias'
import { ClueGenerator } from './ClueGenerator'

export type Search = Pick<GameStore, 'hasFoundSoulmate' | 'cluesEnabled' | 'soulmateGridSection' | 'player'>

/** Does anything hint at the soulmate? */
export const hasHints = ({ hasFoundSoulmate, cluesEnabled }: Search): boolean => !hasFoundSoulmate && cluesEnabled

/** Once a frame: later a pigeon can tell whether the player has come closer. */
export function recordSoulmateDistance(search: Search, soulmate: Flat | undefined): void {
  const distance = hasHints(search) ? soulmateDistance(search, soulmate) : null
  if (distance !== null) ClueGenerator.recordDistanceSample(distance)
}

/** In grid sections; null while nobody knows where the soulmate is. */
export function soulmateDistance({ player, soulmateGridSection: section }: Search, soulmate?: Flat): number | null {
  if (!section) return null
  const { x, z } = player.position
  const { POINT_WIDTH: width } = GameConstants.GRID
  if (soulmate) return Math.hypot(soulmate.x - x, soulmate.z - z) / width
  return Math.hypot(section.x - Math.floor(x / width), section.z - Math.floor(z / width))
}
