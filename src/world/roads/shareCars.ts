import type { TileHeights } from '../heights/HeightmapManager'
import type { Road } from './Road'

/** A road that cars take. */
export interface Street {
  readonly road: Road
  readonly heights: TileHeights | null
  /** Cars that it carries when there are enough for all. */
  readonly room: number
  /** Cars that it may carry now. */
  share: number
  /** Cars that drive on it. */
  cars: number
  /** Square of the way from the camera, metres. */
  distanceSq: number
}

/**
 * Says how many cars each street gets of those that the city has. All have one before any has a second, so that none lies
 * dark; where there are more streets than cars, the farthest go without.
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

/** Square of the distance within which there are at most so many streets. Their number grows with it, very nearly. */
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
