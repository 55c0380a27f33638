import type { Vec3 } from '@/core/cities/values'

/** World units. Both allow for what happened while the message was on its way. */
const REACH = 70 // the strongest coo is heard 55 away
const TRAVEL = 200 // the fastest bird's coo ends 160 from where it began

/**
 * Has this coo found the other player? The finder's game asks before it tells the others, and the host asks again, for it
 * cannot trust what it was sent.
 */
export function findEachOtherProximityRule({
  finder,
  target,
  cooPosition,
}: Record<'finder' | 'target' | 'cooPosition', Vec3 | null | undefined>): boolean {
  return isNear(target, cooPosition, REACH) && isNear(finder, cooPosition, TRAVEL)
}

/** False for a place that is missing or no place at all. */
const isNear = (a: Vec3 | null | undefined, b: Vec3 | null | undefined, distance: number): boolean =>
  !!a && !!b && Math.hypot(a.x - b.x, a.y - b.y, a.z - b.z) <= distance
