import { isBareTile } from '@/core/cities/bareTiles'
import type { CityConfig } from '@/core/cities/types'
import type { CityPlan } from '@/procgen/CityPlan'
import { PARK_FIELD } from '@/procgen/ground/CityGround'
import { getProceduralPlan } from '@/procgen/registry'
import type { MapTile } from './cellRoulette'

/** Distances in metres at which the way from a cell to the city's middle is searched for houses. */
const LOOKS = [300, 600, 900, 1200, 1500]

/**
 * Whether a game had better not begin in a cell: it lies in the water of a generated city, or one sees hardly a house
 * from there in the direction of the city's middle.
 */
export function isBareCell({ id }: CityConfig, { col, row }: MapTile): boolean {
  if (id !== 'procedural') return isBareTile(id, col, row)
  const plan = getProceduralPlan()
  return plan !== null && (plan.sampleTile(col, row).water === 1 || !hasHousesAhead(plan, col, row))
}

function hasHousesAhead(plan: CityPlan, col: number, row: number): boolean {
  const { tileSize, worldW, worldH } = plan
  const [x, z] = [(col + 0.5) * tileSize, (row + 0.5) * tileSize]
  const [toMiddleX, toMiddleZ] = [worldW / 2 - x, worldH / 2 - z]
  const distance = Math.hypot(toMiddleX, toMiddleZ) || 1
  return LOOKS.some((metres) => {
    const [lookX, lookZ] = [x + (toMiddleX / distance) * metres, z + (toMiddleZ / distance) * metres]
    return plan.waterSignedDist(lookX, lookZ) > 0 && plan.parkFieldAt(lookX, lookZ) < PARK_FIELD
  })
}
