import type { TileHeights } from '../heights/HeightmapManager'
import type { Road } from './Road'

/** A road with cars. */
export interface Street {
  readonly road: Road
  readonly heights: TileHeights | null
  /** Number of cars on the street if the city has enough for all streets. */
  readonly room: number
  /** Number of cars that the street may have at the moment. */
  share: number
  /** Number of cars on the street. */
  cars: number
  /** Squared distance from the camera, in metres. */
  distanceSq: number
}

/**
 * Distributes at most `most` cars among the streets by writing their `share`. Every street gets one before any gets a
 * second, so that none is dark. If there are more streets than cars, the farthest streets get none.
 */
export function shareCars(streets: readonly Street[], most: number): void {
  const reachSq = findReach(streets, most)
  let left = most
  for (let before = -1; left > 0 && left !== before; ) {
    before = left
    for (const street of streets) {
      if (left === 0) return
      if (street.share === street.room || street.distanceSq > reachSq) continue
      street.share++
      left--
    }
  }
}

/**
 * Squared distance from the camera within which there are at most `most` streets. The search assumes that their number
 * grows in proportion to it.
 */
function findReach(streets: readonly Street[], most: number): number {
  let reachSq = 0
  for (const { distanceSq } of streets) reachSq = Math.max(reachSq, distanceSq)
  for (let count = streets.length; count > most && reachSq > 1; ) {
    reachSq *= (0.98 * most) / count
    count = 0
    for (const { distanceSq } of streets) if (distanceSq <= reachSq) count++
  }
  return reachSq
}
