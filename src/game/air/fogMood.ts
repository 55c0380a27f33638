import { MathUtils } from 'three'
import { GameConstants } from '@/core/GameConstants'
import type { GameStore } from '@/state/store'
import { ClueGenerator } from '../clues/ClueGenerator'
import type { GameWorld } from '../GameWorld'

const { clamp, lerp } = MathUtils

/** The colour of the fog hints at the soulmate once the player has gathered this many clues, and fully with so many. */
const FOG_HINT_MIN_CLUES = 8
const FOG_HINT_FULL_CLUES = 48

type Known = Pick<
  GameStore,
  'hasFoundSoulmate' | 'cluesEnabled' | 'cluesReceived' | 'soulmateGridSection' | 'player' | 'worldConfig'
>
type Search = Pick<GameWorld, 'fogManager' | 'gridSectionManager'>

export function setFogMood({ fogManager, gridSectionManager }: Search, store: Known): void {
  const isSearching = !store.hasFoundSoulmate && store.cluesEnabled
  fogManager.setFreeCycling(!isSearching)
  if (!isSearching) return
  const hints = (store.cluesReceived - FOG_HINT_MIN_CLUES) / (FOG_HINT_FULL_CLUES - FOG_HINT_MIN_CLUES)
  fogManager.setHintStrength(clamp(hints, 0, 1))
  const distance = soulmateDistance(store, gridSectionManager?.chosenPigeon?.position)
  if (distance !== null) ClueGenerator.recordDistanceSample(distance)
  fogManager.setMood(distance === null ? 0 : closeness(distance, worldDiagonal(store)))
}

/** In grid sections; null while nobody knows where the soulmate is. */
export function soulmateDistance(
  { player, soulmateGridSection: section }: Known,
  soulmate?: { x: number; z: number },
): number | null {
  if (!section) return null
  const { x, z } = player.position
  const { POINT_WIDTH: width } = GameConstants.GRID
  if (soulmate) return Math.hypot(soulmate.x - x, soulmate.z - z) / width
  return Math.hypot(section.x - Math.floor(x / width), section.z - Math.floor(z / width))
}

/** 0.95 beside the soulmate, 0 far away. */
export function closeness(distance: number, diagonal: number): number {
  const near = 0.12 * diagonal
  const mid = 0.35 * diagonal
  const far = 0.58 * diagonal
  if (distance <= near) return lerp(0.95, 0.75, distance / near)
  if (distance <= mid) return lerp(0.75, 0.4, (distance - near) / (mid - near))
  if (distance <= far) return lerp(0.4, 0.1, (distance - mid) / (far - mid))
  return 0
}

function worldDiagonal({ worldConfig: { world } }: Known): number {
  return Math.hypot(world.max_x - world.min_x, world.max_z - world.min_z) / GameConstants.GRID.POINT_WIDTH
}
