import { Earcut } from 'three/src/extras/Earcut.js'
import { type Point, type Polygon, polygonBounds, type Rect, signedArea } from '../geometry2d'

/** A triangle of water with its bounds, which are needed hundreds of times for one tile. */
export interface WaterPiece {
  poly: Polygon
  bounds: Rect
}

export const waterPieces = (water: readonly Polygon[]): WaterPiece[] =>
  water.flatMap(triangles).map((poly) => ({ poly, bounds: polygonBounds(poly) }))

/** The pieces of water that may reach into an area. */
export function waterNear(area: Polygon, water: readonly WaterPiece[]): WaterPiece[] {
  const bounds = polygonBounds(area)
  return water.filter((piece) => rectsMeet(bounds, piece.bounds))
}

/** The dry part of an area, in convex pieces. */
export function cutWater(area: Polygon, water: readonly WaterPiece[]): Polygon[] {
  let dry = triangles(area)
  for (const wet of water) dry = dry.flatMap((poly) => subtract(poly, wet))
  return dry
}

function triangles(poly: Polygon): Polygon[] {
  const corners = Earcut.triangulate(poly.flatMap(({ x, z }) => [x, z]))
  return Array.from({ length: corners.length / 3 }, (_, i) => corners.slice(3 * i, 3 * i + 3).map((k) => poly[k]))
}

/** The parts of a convex polygon outside a triangle of water. The corners of both turn from +x towards +z. */
function subtract(poly: Polygon, { poly: triangle, bounds }: WaterPiece): Polygon[] {
  if (!rectsMeet(polygonBounds(poly), bounds)) return [poly]
  const outside: Polygon[] = []
  let rest = poly
  for (const [i, a] of triangle.entries()) {
    const b = triangle[(i + 1) % 3]
    const beyond = clipToSide(rest, b, a)
    if (signedArea(beyond) > 0.01) outside.push(beyond)
    rest = clipToSide(rest, a, b)
    if (signedArea(rest) < 0.01) return [poly] // the polygon and the water don't overlap
  }
  return outside
}

/** The part of a convex polygon to the right of the way from a to b, on a map with north up. */
function clipToSide(poly: Polygon, a: Point, b: Point): Polygon {
  const sideOf = (p: Point) => (b.x - a.x) * (p.z - a.z) - (b.z - a.z) * (p.x - a.x)
  return poly.flatMap((p, i) => {
    const q = poly[(i + 1) % poly.length]
    const [from, to] = [sideOf(p), sideOf(q)]
    const t = from / (from - to)
    const crossing = from * to < 0 ? [{ x: p.x + (q.x - p.x) * t, z: p.z + (q.z - p.z) * t }] : []
    return from >= 0 ? [p, ...crossing] : crossing
  })
}

const rectsMeet = (a: Rect, b: Rect): boolean =>
  a.minX < b.maxX && a.maxX > b.minX && a.minZ < b.maxZ && a.maxZ > b.minZ
