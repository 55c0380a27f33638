import { latLonToWorld, type WorldFrame } from '@/core/tileMaths'
import type { LonLat, PlaceItem } from './PlaceFiles'

export interface Spot {
  x: number
  z: number
}

/** A place, and how the letters run there. */
export interface Line extends Spot {
  angle: number
}

/** Where an item lies in the world, counted from the tile that lists it. */
export function placeOf(frame: WorldFrame, [lon, lat]: LonLat, { tile_metadata: tile }: PlaceItem): Spot {
  return latLonToWorld(frame, { lat, lon }, tile && { x: tile.tile_x, y: tile.tile_y })
}

/** Halfway along a street, and how it runs there. Null for less than a line. */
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

/** "Park Lane" and "Park Road" are both "park". */
export const normalizeName = (name: string): string =>
  name
    .toLowerCase()
    .replace(KINDS_OF_ROAD, '')
    .replace(/[^\p{L}\p{N}\s]/gu, '')
    .trim()
    .replace(/\s+/g, ' ')

const COMMON = new Set(['main', 'first', 'second', 'third', 'park', 'oak', 'maple'])
const MAJOR = /^(motorway|trunk|primary|secondary)(_link)?$|^tertiary$/

/** Of the streets of middling importance the larger ones. A common name stands in the city only once. */
export const isMajorStreet = ({ type = '' }: PlaceItem): boolean => MAJOR.test(type)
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
