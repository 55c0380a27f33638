import type { LandmarkMetrics } from './LabelledPlaces'
import type { Label } from './labels'

/** All that has been reported about the size of a landmark. */
export interface KnownMetrics extends Partial<LandmarkMetrics> {
  /** Height of the highest roof under the sign. */
  floorY?: number
  /** Top of the mesh from which the anchor comes. */
  anchorTop?: number
}

/**
 * Adds a report to what is known. Several meshes may belong to a landmark: the sign stands on the highest, or on the
 * model that replaces them.
 */
export function addMetrics(known: KnownMetrics, report: KnownMetrics): void {
  const { topY, bottomY, floorY, anchorX, anchorZ, anchorSnug, lineMaxDrop } = report
  if (topY !== undefined) known.topY = Math.max(topY, known.topY ?? topY)
  if (bottomY !== undefined) known.bottomY = Math.min(bottomY, known.bottomY ?? bottomY)
  if (floorY !== undefined) known.floorY = Math.max(floorY, known.floorY ?? floorY)
  if (lineMaxDrop) known.lineMaxDrop = lineMaxDrop
  if (anchorX === undefined || anchorZ === undefined) return
  const top = topY ?? Number.NEGATIVE_INFINITY
  if (!anchorSnug && (known.anchorSnug || top < (known.anchorTop ?? Number.NEGATIVE_INFINITY))) return
  Object.assign(known, { anchorX, anchorZ, anchorSnug: Boolean(anchorSnug), anchorTop: top })
}

/** Height of a sign in world units, including the margin around its plate. */
export const SIGN_HEIGHT = 25.2
/** Extra height of signs that would be hidden by their surroundings, by landmark key. */
const EXTRA_LIFT: Record<string, number> = { 'way/5022282': 80, 'way/204068874': 30 }

/** Places a sign above its landmark, as far as the landmark's size is known. */
export function placeSign(
  sign: Label,
  { anchorX, anchorZ, anchorSnug, topY, floorY, lineMaxDrop }: KnownMetrics,
): void {
  if (anchorX !== undefined && anchorZ !== undefined) {
    sign.x = sign.place.x = anchorX
    sign.z = sign.place.z = anchorZ
  }
  const top = Math.max(topY ?? Number.NEGATIVE_INFINITY, floorY ?? Number.NEGATIVE_INFINITY)
  const isSnug = anchorSnug && topY !== undefined
  sign.y = isSnug ? topY + 2 + SIGN_HEIGHT / 2 : Math.max(sign.rest, top + 24 + SIGN_HEIGHT / 2)
  sign.y += EXTRA_LIFT[sign.key] ?? 0
  const pole = sign.y - SIGN_HEIGHT / 4 - sign.ground
  sign.pole = Math.min(pole, lineMaxDrop || Number.POSITIVE_INFINITY)
}
