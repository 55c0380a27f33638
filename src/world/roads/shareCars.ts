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
  /** To the camera, metres. */
  distance: number
}

/**
 * Says how many of the city's cars each street within reach gets. All have one before any has a second, so that none lies
 * dark, and the nearest come first.
 */
export function shareCars(streets: Street[], most: number): void {
  streets.sort((a, b) => a.distance - b.distance)
  for (const street of streets) street.share = 0
  let left = most
  for (let before = -1; left > 0 && left !== before; ) {
    before = left
    for (const street of streets) {
      if (left === 0) return
      if (street.share === street.room) continue
      street.share++
      left--
    }
  }
}
