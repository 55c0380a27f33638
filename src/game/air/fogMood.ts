import { MathUtils } from 'three'
import { GameConstants } from '@/core/GameConstants'
import type { GameStore } from '@/state/store'
import type { FogManager } from '@/world/ambience/FogManager'
import { hasHints, type Search, soulmateDistance } from '../clues/soulmateDistance'

const { clamp, lerp } = MathUtils

/** Number of clues from which the colour of the fog hints at the soulmate. */
const FOG_HINT_MIN_CLUES = 8
/** Number of clues from which the hint by the colour of the fog has its full strength. */
const FOG_HINT_FULL_CLUES = 48

type Fog = Pick<FogManager, 'setFreeCycling' | 'setHintStrength' | 'setMood'>
type Known = Search & Pick<GameStore, 'cluesReceived' | 'worldConfig'>

/** Colours the fog by the distance to the soulmate. `soulmate` is its position, while its section is loaded. */
export function setFogMood(fog: Fog, store: Known, soulmate?: { x: number; z: number }): void {
  const isHinting = hasHints(store)
  fog.setFreeCycling(!isHinting)
  if (!isHinting) return
  const hints = (store.cluesReceived - FOG_HINT_MIN_CLUES) / (FOG_HINT_FULL_CLUES - FOG_HINT_MIN_CLUES)
  fog.setHintStrength(clamp(hints, 0, 1))
  const distance = soulmateDistance(store, soulmate)
  fog.setMood(distance === null ? 0 : closeness(distance, worldDiagonal(store)))
}

/** How close the player is: 0.95 beside the soulmate, 0 far away. Distances are in grid sections. */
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
