import { MathUtils } from 'three'
import { sectionPigeonCount } from '@/core/GridCoverage'
import { sectionKey } from '@/core/tileMaths'
import { sectionBounds } from '../sectionBounds'
import type { FlockState } from './FlockState'
import { Pigeon, PigeonLook } from './Pigeon'

const { randFloat } = MathUtils

/** Part of the flock's state that is needed to create pigeons. */
type Settling = Pick<FlockState, 'store' | 'worldConfig' | 'ground' | 'swoopFollowOffset' | 'gridSectionManager'>

/** Creates the pigeons of a section. The share that the player has hit there before is hit from the start. */
export function createPigeons(flock: Settling, gx: number, gz: number): void {
  const key = sectionKey(gx, gz)
  const count = sectionPigeonCount(key)
  const { totalPigeons = 0, pigeonsHit = 0 } = flock.store.gridHitData.get(key) ?? {}
  const hits = totalPigeons > 0 ? Math.round(count * Math.min(1, pigeonsHit / totalPigeons)) : 0
  for (let i = 0; i < count; i++) {
    const pigeon = new Pigeon(gx, gz)
    if (i < hits) {
      pigeon.userData.isHit = true
      pigeon.userData.look = PigeonLook.hit
    }
    settle(flock, pigeon)
  }
}

export function createSoulmate(flock: Settling, gx: number, gz: number): Pigeon {
  const soulmate = new Pigeon(gx, gz, true)
  settle(flock, soulmate)
  return soulmate
}

/** Places a pigeon at random over its section and adds it to the section's list. */
function settle(flock: Settling, pigeon: Pigeon): void {
  const { gridX, gridZ, baseHeight } = pigeon.userData
  const { min_x, max_x, min_z, max_z } = sectionBounds(flock.worldConfig, gridX, gridZ)
  const x = randFloat(min_x, max_x)
  const z = randFloat(min_z, max_z)
  const below = flock.ground.getTerrainHeightAt(x, z)
  pigeon.userData.smoothedTerrainHeight = below
  pigeon.position.set(x, baseHeight + below + flock.swoopFollowOffset, z)
  pigeon.rotation.y = randFloat(0, 2 * Math.PI)
  flock.gridSectionManager?.addPigeonToGridSection(gridX, gridZ, pigeon)
}
