import { latLonToWorld, type WorldFrame } from '@/core/tileMaths'
import { cleanPlaceName } from '@/i18n/places/cleanPlaceName'
import { getAreaName } from '@/i18n/places/placeNames'
import type { LonLat, PlaceItem } from '@/world/labels/PlaceFiles'
import { type Point, worldToMapPixel } from '../mapFrame'

/** A name on the map. */
export interface MapLabel {
  readonly name: string
  /** Its middle, in map pixels. */
  readonly mapX: number
  readonly mapY: number
  /** Never upside down. */
  readonly angleRad: number
  /** 1 is the most important. */
  readonly tier: number
  /** Among its equals: how large the thing is, by the points that draw it. */
  readonly score: number
}

/** What the files of streets and places say, as far as a map wants to know. They come from outside: anything may lack. */
export interface MapPlace extends Partial<PlaceItem> {
  /** "way/5022282", and the number of points: in the short lists for phones. */
  osmRef?: string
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

/** Null for a place that can't be found. */
function placeOnMap(frame: WorldFrame, center: LonLat | undefined): Point | null {
  const [lon, lat] = center ?? []
  if (!Number.isFinite(lon) || !Number.isFinite(lat)) return null
  const { x, z } = latLonToWorld(frame, { lon, lat } as { lon: number; lat: number })
  return worldToMapPixel(frame, x, z)
}

/** From one end to the other, read from left to right. */
function computeStreetAngle(frame: WorldFrame, coordinates: readonly LonLat[]): number {
  const from = placeOnMap(frame, coordinates[0])
  const to = placeOnMap(frame, coordinates.at(-1))
  if (!from || !to) return 0
  const angle = Math.atan2(to.y - from.y, to.x - from.x)
  if (Math.abs(angle) <= Math.PI / 2) return angle
  return angle - Math.sign(angle) * Math.PI
}

/** One for each main street, on its longest piece. */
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

/** Streets go on from tile to tile. */
export const mergeStreets = (labels: readonly MapLabel[]): MapLabel[] =>
  best(labels, (label, other) => label.tier < other.tier || (label.tier === other.tier && label.score > other.score))

export const isArea = ({ type = '', category }: MapPlace): boolean =>
  category === 'neighborhood' || AREA_TIERS[type] !== undefined

/** Boroughs and quarters, in the language of the player. */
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

/** Of each name the best label, the first of equals. The most important name comes first. */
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
