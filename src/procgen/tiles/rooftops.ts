import { GameConstants } from '@/core/GameConstants'
import { lerpPoint, type Point, pointInPolygon, pointSegmentDistance, polygonCentroid } from '../geometry2d'
import type { BuildingRecord } from '../records'
import { tileFrame } from './tileFrame'

/** A roof on which a bird can sit: one entry of a city's `rooftops.json`. */
export interface Rooftop {
  /** Names its square of the city, whatever stands there: roofs that a player has visited outlive new plans of it. */
  id: string
  /** World units. */
  x: number
  z: number
  /** How high the roof lies while no dive raises the city. */
  ry: number
}

/** A free place on a roof, in metres from the middle of its tile. */
export interface RoofPlace extends Point {
  /** Above the ground. */
  height: number
}

/** A tile is cut into squares of about this many metres. */
const SQUARE = 250
/** Metres of free roof on all sides. */
export const ROOF_MARGIN = 3.5
/** Metres. Whoever sits lower sees no more than the other side of the street. */
export const LOWEST_ROOF = 7

const GROUND = 2 * GameConstants.SCENE.GROUND_LEVEL_OFFSET

/** The highest roof in each square of a tile. Places on its landmarks go before houses. */
export function chooseRooftops(
  gx: number,
  gz: number,
  tileSize: number,
  buildings: readonly BuildingRecord[],
  landmarks: readonly RoofPlace[] = [],
): Rooftop[] {
  const { cx, cz } = tileFrame(gx, gz, tileSize)
  const across = Math.round(tileSize / SQUARE)
  const squareOf = ({ x, z }: Point) => {
    const [column, row] = [x, z].map((metres) => Math.floor((metres / tileSize + 0.5) * across))
    return Math.min(column, row) < 0 || Math.max(column, row) >= across ? null : row * across + column
  }
  const chosen = new Map<number, RoofPlace>()
  for (const place of landmarks) {
    const square = squareOf(place)
    if (square !== null && !chosen.has(square)) chosen.set(square, place)
  }
  const houses = buildings.filter((house) => topOf(house) >= LOWEST_ROOF).sort((a, b) => topOf(b) - topOf(a))
  for (const [i, house] of houses.entries()) {
    if (house.roofFeature) continue
    const square = squareOf(polygonCentroid(house.poly))
    if (square === null || chosen.has(square)) continue
    const place = freePlaceOn(house, houses.slice(0, i))
    if (place) chosen.set(square, place)
  }
  return [...chosen].map(([square, { x, z, height }]) => ({
    id: `${gx}_${gz}_${square}`,
    x: roundToDecimetre(cx + x),
    z: roundToDecimetre(cz + z),
    ry: roundToDecimetre(GROUND + height),
  }))
}

const topOf = ({ yTop, roofHeight = 0 }: BuildingRecord): number => yTop + roofHeight
const roundToDecimetre = (metres: number): number => Math.round(10 * metres) / 10

/**
 * In the middle, which is also the ridge of a gable; on a flat roof else half way to a corner. A tower's next tier, or a
 * chimney, stands on some of these places.
 */
function freePlaceOn(house: BuildingRecord, higher: readonly BuildingRecord[]): RoofPlace | null {
  const { poly, roofShape } = house
  const middle = polygonCentroid(poly)
  const isFree = (p: Point) =>
    pointInPolygon(p, poly) &&
    poly.every((corner, i) => pointSegmentDistance(p, corner, poly[(i + 1) % poly.length]) >= ROOF_MARGIN) &&
    !higher.some((other) => pointInPolygon(p, other.poly))
  const place = [middle, ...(roofShape ? [] : poly.map((corner) => lerpPoint(middle, corner, 0.5)))].find(isFree)
  return place ? { ...place, height: topOf(house) } : null
}
