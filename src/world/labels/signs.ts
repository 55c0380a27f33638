import type { LandmarkMetrics } from './LabelledPlaces'
import type { Label } from './labels'

/** All that is known of a landmark's height. */
export interface Stand extends Partial<LandmarkMetrics> {
  /** The highest roof under the sign. */
  floorY?: number
  /** How high that part of the landmark is which gave the anchor. */
  anchorTop?: number
}

/** Several meshes may speak for one landmark: the highest counts, and a model that stands in for them all the more. */
export function learnStand(stand: Stand, report: Stand): void {
  const { topY, bottomY, floorY, anchorX, anchorZ, anchorSnug, lineMaxDrop } = report
  if (topY !== undefined) stand.topY = Math.max(topY, stand.topY ?? topY)
  if (bottomY !== undefined) stand.bottomY = Math.min(bottomY, stand.bottomY ?? bottomY)
  if (floorY !== undefined) stand.floorY = Math.max(floorY, stand.floorY ?? floorY)
  if (lineMaxDrop) stand.lineMaxDrop = lineMaxDrop
  if (anchorX === undefined || anchorZ === undefined) return
  const top = topY ?? Number.NEGATIVE_INFINITY
  if (!anchorSnug && (stand.anchorSnug || top < (stand.anchorTop ?? Number.NEGATIVE_INFINITY))) return
  Object.assign(stand, { anchorX, anchorZ, anchorSnug: Boolean(anchorSnug), anchorTop: top })
}

/** Of the board, with the room around its plate. */
export const SIGN_HEIGHT = 25.2
/** Some stand clear of what surrounds them. */
const EXTRA_LIFT: Record<string, number> = { 'way/5022282': 80, 'way/204068874': 30 }

/** Puts a sign right over its landmark, as far as that is known. */
export function settleSign(sign: Label, { anchorX, anchorZ, anchorSnug, topY, floorY, lineMaxDrop }: Stand): void {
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
