import type { Random } from '@/core/prng'
import { lerpPoint, type Point, type Polygon, pointInPolygon } from '../geometry2d'
import type { CityGround } from '../ground/CityGround'
import type { BuildingRecord, Facade, Roof } from '../records'

/**
 * What a function needs to add buildings: the ground, random numbers, and the list for the new records. Another order
 * of draws from `random` changes every city.
 */
export interface BuildJob {
  readonly ground: CityGround
  readonly random: Random
  readonly out: BuildingRecord[]
}

/** Draws the number that names a building. All records of one building share it. */
export const drawSeedFract = (random: Random): number => 0.02 + 0.96 * random()

/** Whether a footprint lies in a plot. Its sides count too: a plot on a map may bend around a street. */
export const isInPlot = (footprint: Polygon, plot: Polygon): boolean =>
  footprint.every((p, i) => {
    const next = footprint[(i + 1) % footprint.length]
    return pointInPolygon(p, plot) && pointInPolygon(lerpPoint(p, next, 0.5), plot)
  })

/** A plain building with storeys of about 3.2 m. */
export function building(
  poly: Polygon,
  yBottom: number,
  yTop: number,
  materialIndex: Facade,
  roofIndex: Roof,
  random: Random,
  angle: number,
): BuildingRecord {
  const levels = Math.max(1, Math.round((yTop - yBottom) / 3.2))
  return {
    poly,
    yBottom,
    yTop,
    materialIndex,
    roofIndex,
    angle,
    seedFract: drawSeedFract(random),
    levelCount: Math.min(19, levels),
    floorHeight: (yTop - yBottom) / levels,
  }
}

/** A rectangle, given by its half sizes along (ux, uz) and across it. */
export function rect(centre: Point, ux: number, uz: number, halfWidth: number, halfDepth: number): Polygon {
  const wx = ux * halfWidth
  const wz = uz * halfWidth
  const dx = -uz * halfDepth
  const dz = ux * halfDepth
  return [
    { x: centre.x - wx - dx, z: centre.z - wz - dz },
    { x: centre.x + wx - dx, z: centre.z + wz - dz },
    { x: centre.x + wx + dx, z: centre.z + wz + dz },
    { x: centre.x - wx + dx, z: centre.z - wz + dz },
  ]
}

/** A rectangle with its corners cut off. */
export function chamferedRect(
  centre: Point,
  ux: number,
  uz: number,
  halfWidth: number,
  halfDepth: number,
  chamfer: number,
): Polygon {
  const cu = Math.min(chamfer, 0.38 * halfWidth)
  const cv = Math.min(chamfer, 0.38 * halfDepth)
  const [w, d] = [halfWidth, halfDepth]
  const corners = [
    [-w + cu, -d],
    [w - cu, -d],
    [w, -d + cv],
    [w, d - cv],
    [w - cu, d],
    [-w + cu, d],
    [-w, d - cv],
    [-w, -d + cv],
  ]
  return corners.map(([a, b]) => ({ x: centre.x + a * ux - b * uz, z: centre.z + a * uz + b * ux }))
}
