import type { Place } from '@/world/labels/LabelledPlaces'

/** The place nearest to a point; null if none is closer than `reach` world units. */
export function nearestPlace(point: { x: number; z: number }, places: readonly Place[], reach: number): Place | null {
  let nearest: Place | null = null
  let least = reach
  for (const place of places) {
    const at = place.worldPosition
    const distance = at ? Math.hypot(at.x - point.x, at.z - point.z) : Infinity
    if (distance >= least) continue
    nearest = place
    least = distance
  }
  return nearest
}
