import type { Spot } from './streetNames'

interface Placed {
  readonly worldPosition: Spot
}

/** How near one is to an area to be in it, and to a landmark to discover it. World units, seen from above. */
export const AREA_REACH = 500
export const DISCOVERY_REACH = 300

/** Null when none lies within reach. */
export function nearestPlace<T extends Placed>(
  lists: ReadonlyMap<string, readonly T[]>,
  { x, z }: Spot,
  reach: number,
): T | null {
  let nearest: T | null = null
  let least = reach * reach
  for (const list of lists.values()) {
    for (const place of list) {
      const dx = place.worldPosition.x - x
      const dz = place.worldPosition.z - z
      const distance = dx * dx + dz * dz
      if (distance >= least) continue
      least = distance
      nearest = place
    }
  }
  return nearest
}
