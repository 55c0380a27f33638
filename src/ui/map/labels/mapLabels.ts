import { latLonToWorld, type WorldFrame } from '@/core/tileMaths'
import { cleanPlaceName } from '@/i18n/places/cleanPlaceName'
import { getAreaName } from '@/i18n/places/placeNames'
import type { LonLat, PlaceItem } from '@/world/labels/PlaceFiles'
import { type Point, worldToMapPixel } from '../mapFrame'

/** A name on the map. */
export interface MapLabel {
  readonly name: string
  /** Position of the name's middle, in map pixels. */
  readonly mapX: number
  readonly mapY: number
  /** Angle of the name in radians, such that it is never upside down. */
  readonly angleRad: number
  /** Importance of the name: 1 is the highest. */
  readonly tier: number
  /**
   * Number of points that draw the street or area. Of names with the same tier, the one with more points comes first.
   */
  readonly score: number
}

/** A street or an area as the files of the city describe it. Any field may be missing. */
export interface MapPlace extends Partial<PlaceItem> {
  /** Reference such as "way/5022282". The short lists for phones have it. */
  osmRef?: string
  /** Stands for the number of points of the outline, which the short lists for phones lack. */
  score?: number
}

const STREET_TIERS: Readonly<Record<string, number | undefined>> = { primary: 1, secondary: 1, tertiary: 2 }

const AREA_TIERS: Readonly<Record<string, number | undefined>> = {
  borough: 1,
  city_district: 1,
  district: 1,
  suburb: 2,
  quarter: 2,
  neighbourhood: 3,
}

/** Converts coordinates to map pixels. Null if there are none, or no numbers. */
function placeOnMap(frame: WorldFrame, center: LonLat | undefined): Point | null {
  const [lon, lat] = center ?? []
  if (!Number.isFinite(lon) || !Number.isFinite(lat)) return null
  const { x, z } = latLonToWorld(frame, { lon, lat } as { lon: number; lat: number })
  return worldToMapPixel(frame, x, z)
}

/** Angle from one end of a street to the other, such that its name reads from left to right. */
function computeStreetAngle(frame: WorldFrame, coordinates: readonly LonLat[]): number {
  const from = placeOnMap(frame, coordinates[0])
  const to = placeOnMap(frame, coordinates.at(-1))
  if (!from || !to) return 0
  const angle = Math.atan2(to.y - from.y, to.x - from.x)
  if (Math.abs(angle) <= Math.PI / 2) return angle
  return angle - Math.sign(angle) * Math.PI
}

/** Makes a label for each main street, on its longest piece. */
export function streetLabels(frame: WorldFrame, streets: readonly MapPlace[]): MapLabel[] {
  const labels = streets.flatMap(({ name, type = '', center, coordinates }): MapLabel[] => {
    const tier = STREET_TIERS[type]
    const text = name?.trim()
    const place = tier && text ? placeOnMap(frame, center) : null
    if (!tier || !text || !place) return []
    const line = coordinates ?? []
    const angleRad = computeStreetAngle(frame, line)
    return [{ name: text, mapX: place.x, mapY: place.y, angleRad, tier, score: line.length }]
  })
  return mergeStreets(labels)
}

/** Keeps one label for each street, since streets continue from tile to tile. */
export const mergeStreets = (labels: readonly MapLabel[]): MapLabel[] =>
  best(labels, (label, other) => label.tier < other.tier || (label.tier === other.tier && label.score > other.score))

export const isArea = ({ type = '', category }: MapPlace): boolean =>
  category === 'neighborhood' || AREA_TIERS[type] !== undefined

/** Makes the labels of boroughs and quarters, in the language of the player. */
export function areaLabels(frame: WorldFrame, areas: readonly MapPlace[]): MapLabel[] {
  const labels = areas.flatMap((area): (MapLabel & { key: string })[] => {
    const text = area.name?.trim()
    const place = text && isArea(area) ? placeOnMap(frame, area.center) : null
    if (!text || !place) return []
    const reference = area.osmRef ?? (area.osm_type && area.osm_id && `${area.osm_type}/${area.osm_id}`)
    return [
      {
        key: cleanPlaceName(text),
        name: reference ? getAreaName(reference, text) : cleanPlaceName(text),
        mapX: place.x,
        mapY: place.y,
        angleRad: 0,
        tier: AREA_TIERS[area.type ?? ''] ?? 3,
        score: area.score ?? area.coordinates?.length ?? 1,
      },
    ]
  })
  return best(
    labels,
    (label, other) => label.score > other.score,
    ({ key }) => key,
  )
}

/** Keeps the best label of each name, or the first of equal ones. The most important names come first. */
function best<Label extends MapLabel>(
  labels: readonly Label[],
  isBetter: (label: Label, other: Label) => boolean,
  nameOf: (label: Label) => string = ({ name }) => name,
): Label[] {
  const kept = new Map<string, Label>()
  for (const label of labels) {
    const name = nameOf(label).toLowerCase()
    const other = kept.get(name)
    if (!other || isBetter(label, other)) kept.set(name, label)
  }
  return [...kept.values()].sort((a, b) => a.tier - b.tier || b.score - a.score || a.name.localeCompare(b.name))
}
