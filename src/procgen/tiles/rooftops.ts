import { GameConstants } from '@/core/GameConstants'
import { lerpPoint, type Point, pointInPolygon, pointSegmentDistance, polygonCentroid } from '../geometry2d'
import type { BuildingRecord } from '../records'
import { tileFrame } from './tileFrame'

/** A roof on which a bird can sit: one entry of a city's `rooftops.json`. */
export interface Rooftop {
  /**
   * Names the square of the city in which the roof lies, not the building: a player's visited roofs stay valid when the
   * city is built anew.
   */
  id: string
  /** Position of the roof, world units. */
  x: number
  z: number
  /** Height of the roof in world units while no dive raises the city. */
  ry: number
}

/** A free place on a roof, in metres from the middle of its tile. */
export interface RoofPlace extends Point {
  /** Height above the ground, metres. */
  height: number
}

/** Approximate size of the squares into which a tile is cut, metres. */
const SQUARE = 250
/** Free roof that a bird needs on all sides, metres. */
export const ROOF_MARGIN = 3.5
/** Height of the lowest roof to sit on, metres. From lower ones a bird only sees the other side of the street. */
export const LOWEST_ROOF = 7

/** Height of the ground in world units. */
const GROUND = 2 * GameConstants.SCENE.GROUND_LEVEL_OFFSET

/** Chooses the highest roof in each square of a tile. Places on landmarks take precedence over houses. */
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
 * Finds a free place on a roof: its middle, which is also the ridge of a gable, or on a flat roof half way to a corner.
 * A tower's next tier or a chimney, among the `higher` records, may stand in the way.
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
