import type { WorldBounds } from '@/core/GridCoverage'
import type { WorldFrame } from '@/core/tileMaths'
import { cleanPlaceName } from '@/i18n/places/cleanPlaceName'
import { getAreaName, getLandmarkName } from '@/i18n/places/placeNames'
import type { Label, LabelPlan } from './labels'
import type { LoadedLandmark } from './landmarksOf'
import { type PlaceItem, type PlaceRecord, referenceOf } from './PlaceFiles'
import {
  boundsOfName,
  doNamesOverlap,
  isCommonName,
  isMajorStreet,
  normalizeName,
  placeOf,
  type Spot,
  streetMidpoint,
} from './streetNames'

/** Least distance between the names of two areas, in world units. */
const AREA_SPACING = 550

export interface Surroundings {
  readonly frame: WorldFrame
  readonly bounds: WorldBounds
  /** All labels that exist at the moment. */
  currentLabels(): Label[]
  /** Whether to show all labels. Phones show fewer of them, and no names of areas. */
  readonly isDense: boolean
}

export const planSign = (landmark: LoadedLandmark): LabelPlan => ({
  kind: 'landmark',
  text: () => (landmark.category === 'custom' ? landmark.name : getLandmarkName(landmark.osmRef, landmark.name)),
  key: landmark.osmRef,
  place: { ...landmark.worldPosition },
  angle: 0,
})

/**
 * The labels of a tile, the most important first. Each is checked against the labels that exist when it is requested:
 * create it before you request the next.
 */
export function* planLabels(
  { areas, streets }: PlaceRecord,
  landmarks: readonly LoadedLandmark[],
  around: Surroundings,
): Generator<LabelPlan> {
  const isInside = ({ x, z }: Spot) => {
    const { min_x, max_x, min_z, max_z } = around.bounds
    return x >= min_x && x <= max_x && z >= min_z && z <= max_z
  }
  for (const area of around.isDense ? areas : []) {
    const plan = planArea(area, around)
    if (plan && isInside(plan.place)) yield plan
  }
  const namedHere = new Set<string>()
  let left = around.isDense ? 40 : 20
  const streetsOf = function* (priority: PlaceItem['priority']): Generator<LabelPlan> {
    for (const street of streets) {
      if (street.priority !== priority || !left) continue
      const plan = planStreet(street, namedHere, around)
      if (!plan || !isInside(plan.place)) continue
      namedHere.add(plan.key)
      left--
      yield plan
    }
  }
  yield* streetsOf('high')
  for (const landmark of landmarks) {
    if (!isInside(landmark.worldPosition)) continue
    namedHere.add(normalizeName(landmark.name))
    yield planSign(landmark)
  }
  yield* streetsOf('medium')
}

function planArea(area: PlaceItem, { frame, currentLabels }: Surroundings): LabelPlan | null {
  if (!area.name || !area.center) return null
  const key = normalizeName(cleanPlaceName(area.name))
  const place = placeOf(frame, area.center, area)
  const isTaken = currentLabels().some(
    (label) =>
      label.kind === 'area' &&
      (label.key === key || Math.hypot(label.place.x - place.x, label.place.z - place.z) < AREA_SPACING),
  )
  if (!key || isTaken) return null
  const reference = referenceOf(area)
  const text = () => (reference ? getAreaName(reference, area.name) : area.name).toUpperCase()
  return { kind: 'area', text, key, place, angle: 0 }
}

function planStreet(street: PlaceItem, namedHere: ReadonlySet<string>, around: Surroundings): LabelPlan | null {
  const name = street.name?.trim()
  const key = name && normalizeName(name)
  if (!key || namedHere.has(key)) return null
  const currentLabels = around.currentLabels().filter(({ kind }) => kind === 'street')
  if (street.priority !== 'high') {
    if (isCommonName(key) && currentLabels.some((label) => label.key === key)) return null
    if (!isMajorStreet(street) && Math.random() > (around.isDense ? 0.015 : 0.0025)) return null
  }
  const line = streetMidpoint(around.frame, street)
  if (!line) return null
  const bounds = boundsOfName(name, line)
  if (currentLabels.some((label) => label.bounds && doNamesOverlap(label.bounds, bounds))) return null
  return { kind: 'street', text: () => name.toUpperCase(), key, place: line, angle: line.angle, bounds }
}
