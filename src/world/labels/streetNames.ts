import { latLonToWorld, type WorldFrame } from '@/core/tileMaths'
import type { LonLat, PlaceItem } from './PlaceFiles'

export interface Spot {
  x: number
  z: number
}

/** A position, and the direction of the text there in radians. */
export interface Line extends Spot {
  angle: number
}

/** World position of a point of an item. It is computed relative to the tile that lists the item. */
export function placeOf(frame: WorldFrame, [lon, lat]: LonLat, { tile_metadata: tile }: PlaceItem): Spot {
  return latLonToWorld(frame, { lat, lon }, tile && { x: tile.tile_x, y: tile.tile_y })
}

/**
 * The point halfway along a street, and the direction of the street there. Null if the street has fewer than two
 * points.
 */
export function streetMidpoint(frame: WorldFrame, street: PlaceItem): Line | null {
  const points = (street.coordinates ?? []).map((point) => placeOf(frame, point, street))
  if (points.length < 2) return null
  let end = 0
  const pieces = points.slice(1).map((to, i) => {
    const from = points[i]
    const length = Math.hypot(to.x - from.x, to.z - from.z)
    end += length
    return { from, to, length, end }
  })
  const half = end / 2
  const { from, to, length, end: walked } = pieces.find((piece) => piece.end >= half) ?? pieces[pieces.length - 1]
  const share = length ? 1 - (walked - half) / length : 0
  return {
    x: from.x + share * (to.x - from.x),
    z: from.z + share * (to.z - from.z),
    angle: Math.atan2(from.z - to.z, to.x - from.x),
  }
}

const KINDS_OF_ROAD = /(?<!\p{L})(street|st|avenue|ave|road|rd|boulevard|blvd|lane|ln|drive|dr)(?!\p{L})/gu

/** Shortens a name for comparison: "Park Lane" and "Park Road" both become "park". */
export const normalizeName = (name: string): string =>
  name
    .toLowerCase()
    .replace(KINDS_OF_ROAD, '')
    .replace(/[^\p{L}\p{N}\s]/gu, '')
    .trim()
    .replace(/\s+/g, ' ')

const COMMON = new Set(['main', 'first', 'second', 'third', 'park', 'oak', 'maple'])
const MAJOR = /^(motorway|trunk|primary|secondary)(_link)?$|^tertiary$/

/** Whether a street is one of the larger ones. */
export const isMajorStreet = ({ type = '' }: PlaceItem): boolean => MAJOR.test(type)
/** Whether the name is so common that it is shown only once in a city, except on streets of high priority. */
export const isCommonName = (key: string): boolean => COMMON.has(key)

/** The ground that a street's name covers. */
export interface NameBounds extends Line {
  halfW: number
  halfH: number
}

export const boundsOfName = (name: string, { x, z, angle }: Line): NameBounds => ({
  x,
  z,
  angle,
  halfW: 5.4 * name.length + 10,
  halfH: 19.2,
})

const FARTHEST_OVERLAP = 120

export function doNamesOverlap(a: NameBounds, b: NameBounds): boolean {
  const [dx, dz] = [a.x - b.x, a.z - b.z]
  if (Math.hypot(dx, dz) > FARTHEST_OVERLAP) return false
  return [a.angle, b.angle].every(
    (angle) =>
      Math.abs(dx * Math.cos(angle) - dz * Math.sin(angle)) < a.halfW + b.halfW &&
      Math.abs(dx * Math.sin(angle) + dz * Math.cos(angle)) < a.halfH + b.halfH,
  )
}
