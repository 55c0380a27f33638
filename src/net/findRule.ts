import type { Vec3 } from '@/core/cities/values'

// Distances in world units, with a margin for what happens while the message travels.
/** How far from the coo the other player may be. Without the margin, the strongest coo reaches 55 units. */
const REACH = 70
/** How far the finder may be from its coo. Without the margin, the fastest bird flies 160 units before its coo ends. */
const TRAVEL = 200

/**
 * Whether a coo has found the other player. The finder's game checks this before it reports the find. The host checks
 * again, because it can't trust reports.
 */
export function findEachOtherProximityRule({
  finder,
  target,
  cooPosition,
}: Record<'finder' | 'target' | 'cooPosition', Vec3 | null | undefined>): boolean {
  return isNear(target, cooPosition, REACH) && isNear(finder, cooPosition, TRAVEL)
}

/** Whether two places are within `distance`. False if a place is missing or its coordinates aren't numbers. */
const isNear = (a: Vec3 | null | undefined, b: Vec3 | null | undefined, distance: number): boolean =>
  !!a && !!b && Math.hypot(a.x - b.x, a.y - b.y, a.z - b.z) <= distance
