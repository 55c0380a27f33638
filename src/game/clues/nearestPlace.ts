import type { Place } from '@/world/labels/LabelledPlaces'

/** Closer than `reach`, in world units; of two that are as near the first. */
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
