/**
 * A point of the city's plane geometry: x to the east, z to the south, metres. Polygons close by themselves, polylines
 * stay open, and no function here changes its input. The order of the points that they return is part of the look of
 * every city.
 *
 * Lengths are square roots and not `Math.hypot`, which engines round differently: a seed has to give the same city
 * everywhere.
 */
export interface Point {
  readonly x: number
  readonly z: number
}

export type Polygon = readonly Point[]
export type Polyline = readonly Point[]

export interface Rect {
  readonly minX: number
  readonly minZ: number
  readonly maxX: number
  readonly maxZ: number
}

/** A rectangle with `by` more on each side. */
export const widen = ({ minX, minZ, maxX, maxZ }: Rect, by: number): Rect => ({
  minX: minX - by,
  minZ: minZ - by,
  maxX: maxX + by,
  maxZ: maxZ + by,
})

export const distance2D = (a: Point, b: Point): number => length2D(b.x - a.x, b.z - a.z)

export const length2D = (dx: number, dz: number): number => Math.sqrt(dx * dx + dz * dz)

/** The point at the share `t` of the way from a to b. It lies beyond them when `t` is outside 0 to 1. */
export const lerpPoint = (a: Point, b: Point, t: number): Point => ({
  x: a.x + (b.x - a.x) * t,
  z: a.z + (b.z - a.z) * t,
})

export function polylineLength(line: Polyline): number {
  let sum = 0
  for (let i = 1; i < line.length; i++) sum += distance2D(line[i - 1], line[i])
  return sum
}

/** Area of a polygon. Positive when the corners turn from +x towards +z. */
export function signedArea(poly: Polygon): number {
  let sum = 0
  for (let i = 0; i < poly.length; i++) {
    const a = poly[i]
    const b = poly[(i + 1) % poly.length]
    sum += a.x * b.z - b.x * a.z
  }
  return sum / 2
}

/** The average of a polygon's corners, not the centre of its area. */
export function polygonCentroid(points: readonly Point[]): Point {
  let x = 0
  let z = 0
  for (const p of points) {
    x += p.x
    z += p.z
  }
  return { x: x / points.length, z: z / points.length }
}

export function polygonBounds(points: readonly Point[]): Rect {
  let minX = Infinity
  let minZ = Infinity
  let maxX = -Infinity
  let maxZ = -Infinity
  for (const { x, z } of points) {
    if (x < minX) minX = x
    if (x > maxX) maxX = x
    if (z < minZ) minZ = z
    if (z > maxZ) maxZ = z
  }
  return { minX, minZ, maxX, maxZ }
}

/** Whether two rectangles overlap or touch. */
export const meets = (a: Rect, b: Rect): boolean =>
  a.minX <= b.maxX && a.maxX >= b.minX && a.minZ <= b.maxZ && a.maxZ >= b.minZ

/**
 * A polygon of `count` corners around `centre`. Corner k stands at the angle `startAngle` plus k / `count` of a turn,
 * counted from +x towards +z.
 */
export function regularPolygon(
  centre: Point,
  radius: number,
  count: number,
  startAngle = 0,
  radiusOf?: (k: number) => number,
): Point[] {
  return Array.from({ length: count }, (_, k) => {
    const angle = startAngle + (k / count) * 2 * Math.PI
    const r = radiusOf ? radiusOf(k) : radius
    return { x: centre.x + Math.cos(angle) * r, z: centre.z + Math.sin(angle) * r }
  })
}

export function pointSegmentDistance(p: Point, a: Point, b: Point): number {
  const dx = b.x - a.x
  const dz = b.z - a.z
  const squared = dx * dx + dz * dz
  const t = squared > 0 ? Math.max(0, Math.min(1, ((p.x - a.x) * dx + (p.z - a.z) * dz) / squared)) : 0
  return length2D(a.x + dx * t - p.x, a.z + dz * t - p.z)
}

/** Whether a point lies inside a polygon, by the even-odd rule. */
export function pointInPolygon(p: Point, poly: Polygon): boolean {
  let inside = false
  for (let i = 0, j = poly.length - 1; i < poly.length; j = i++) {
    const a = poly[i]
    const b = poly[j]
    if (a.z > p.z !== b.z > p.z && p.x < ((b.x - a.x) * (p.z - a.z)) / (b.z - a.z) + a.x) inside = !inside
  }
  return inside
}

interface RayHit {
  /** Distance from the origin, in lengths of the ray's direction vector. */
  t: number
  /** Index of the edge that was hit. It runs from the corner of that index to the next one. */
  edge: number
  point: Point
}

/** Where a ray first meets the outline. An edge on which it starts doesn't count. */
export function rayPolygonHit(origin: Point, dx: number, dz: number, poly: Polygon): RayHit | null {
  let nearest = Infinity
  let edge = -1
  for (let i = 0; i < poly.length; i++) {
    const a = poly[i]
    const b = poly[(i + 1) % poly.length]
    const ex = b.x - a.x
    const ez = b.z - a.z
    const den = dx * ez - dz * ex
    if (Math.abs(den) < 1e-9) continue
    const cx = a.x - origin.x
    const cz = a.z - origin.z
    const t = (cx * ez - cz * ex) / den
    const u = (cx * dz - cz * dx) / den
    if (t > 1e-6 && t < nearest && u >= -1e-6 && u <= 1.000001) {
      nearest = t
      edge = i
    }
  }
  return edge < 0 ? null : { t: nearest, edge, point: { x: origin.x + dx * nearest, z: origin.z + dz * nearest } }
}

/**
 * Moves every edge inwards by `distance`, or outwards when it is negative. Null when the polygon has collapsed or
 * turned inside out.
 */
export function insetPolygon(poly: Polygon, distance: number): Point[] | null {
  const n = poly.length
  if (n < 3) return null
  const area = signedArea(poly)
  const side = area > 0 ? 1 : -1
  const edges: { x: number; z: number; dx: number; dz: number }[] = []
  for (let i = 0; i < n; i++) {
    const a = poly[i]
    const b = poly[(i + 1) % n]
    const dx = b.x - a.x
    const dz = b.z - a.z
    const length = length2D(dx, dz)
    if (length < 1e-9) return null
    edges.push({ x: a.x + (-dz / length) * side * distance, z: a.z + (dx / length) * side * distance, dx, dz })
  }
  const inset = edges.map((edge, i) => {
    const before = edges[(i + n - 1) % n]
    const cross = before.dx * edge.dz - before.dz * edge.dx
    if (Math.abs(cross) < 1e-9) return { x: edge.x, z: edge.z }
    const u = ((edge.x - before.x) * edge.dz - (edge.z - before.z) * edge.dx) / cross
    return { x: before.x + before.dx * u, z: before.z + before.dz * u }
  })
  return signedArea(inset) * area > 0 ? inset : null
}

/**
 * Clips a polygon by the algorithm of Sutherland and Hodgman: west, east, north, south. Fewer than three points mean
 * that nothing is left.
 */
export function clipPolygonToRect(poly: Polygon, { minX, minZ, maxX, maxZ }: Rect): Polygon {
  let result = clipHalfPlane(poly, 'x', minX, 1)
  result = clipHalfPlane(result, 'x', maxX, -1)
  result = clipHalfPlane(result, 'z', minZ, 1)
  return clipHalfPlane(result, 'z', maxZ, -1)
}

function clipHalfPlane(poly: Polygon, axis: 'x' | 'z', limit: number, side: 1 | -1): Polygon {
  if (poly.every((p) => (p[axis] - limit) * side >= 0)) return poly
  const kept: Point[] = []
  let before = poly[poly.length - 1]
  for (const p of poly) {
    const inside = (p[axis] - limit) * side >= 0
    if (inside !== (before[axis] - limit) * side >= 0) kept.push(crossing(before, p, axis, limit))
    if (inside) kept.push(p)
    before = p
  }
  return kept
}

const crossing = (a: Point, b: Point, axis: 'x' | 'z', limit: number): Point =>
  axis === 'x'
    ? { x: limit, z: a.z + ((b.z - a.z) * (limit - a.x)) / (b.x - a.x) }
    : { x: a.x + ((b.x - a.x) * (limit - a.z)) / (b.z - a.z), z: limit }

/** The pieces of a polyline inside the rectangle; its border counts as inside. */
export function clipPolylineToRect(line: Polyline, rect: Rect): Point[][] {
  const runs: Point[][] = []
  let end: Point | undefined // last point of the newest run, if it may go on
  for (let i = 1; i < line.length; i++) {
    const piece = clipSegmentToRect(line[i - 1], line[i], rect)
    const goesOn = piece && end && Math.abs(end.x - piece[0].x) <= 1e-6 && Math.abs(end.z - piece[0].z) <= 1e-6
    if (goesOn) runs[runs.length - 1].push(piece[1])
    else if (piece) runs.push(piece)
    end = piece?.[1]
  }
  return runs
}

/** Clips a segment by the algorithm of Liang and Barsky. Null when it lies outside. */
function clipSegmentToRect(a: Point, b: Point, { minX, minZ, maxX, maxZ }: Rect): [Point, Point] | null {
  if ((a.x < minX && b.x < minX) || (a.x > maxX && b.x > maxX)) return null // quickly rules out most segments
  if ((a.z < minZ && b.z < minZ) || (a.z > maxZ && b.z > maxZ)) return null
  const dx = b.x - a.x
  const dz = b.z - a.z
  let t0 = 0
  let t1 = 1
  for (let side = 0; side < 4; side++) {
    const p = side === 0 ? -dx : side === 1 ? dx : side === 2 ? -dz : dz
    const q = side === 0 ? a.x - minX : side === 1 ? maxX - a.x : side === 2 ? a.z - minZ : maxZ - a.z
    if (p === 0) {
      if (q < 0) return null
      continue
    }
    const r = q / p
    if (p < 0) {
      if (r > t1) return null
      if (r > t0) t0 = r
    } else {
      if (r < t0) return null
      if (r < t1) t1 = r
    }
  }
  return [
    { x: a.x + dx * t0, z: a.z + dz * t0 },
    { x: a.x + dx * t1, z: a.z + dz * t1 },
  ]
}

const cross2D = (a: Point, b: Point, c: Point): number => (b.x - a.x) * (c.z - a.z) - (b.z - a.z) * (c.x - a.x)

const withinSegmentBox = (a: Point, p: Point, b: Point): boolean =>
  Math.min(a.x, b.x) - 1e-9 <= p.x &&
  p.x <= Math.max(a.x, b.x) + 1e-9 &&
  Math.min(a.z, b.z) - 1e-9 <= p.z &&
  p.z <= Math.max(a.z, b.z) + 1e-9

/** Crossing, touching and overlapping segments meet. */
export function segmentsMeet(p1: Point, p2: Point, q1: Point, q2: Point): boolean {
  const d1 = cross2D(p1, p2, q1)
  const d2 = cross2D(p1, p2, q2)
  const d3 = cross2D(q1, q2, p1)
  const d4 = cross2D(q1, q2, p2)
  return (
    (d1 * d2 < 0 && d3 * d4 < 0) ||
    (Math.abs(d1) < 1e-9 && withinSegmentBox(p1, q1, p2)) ||
    (Math.abs(d2) < 1e-9 && withinSegmentBox(p1, q2, p2)) ||
    (Math.abs(d3) < 1e-9 && withinSegmentBox(q1, p1, q2)) ||
    (Math.abs(d4) < 1e-9 && withinSegmentBox(q1, p2, q2))
  )
}

/** Whether no corner of a polygon turns inwards. */
export function isConvex(poly: Polygon): boolean {
  const side = Math.sign(signedArea(poly))
  return poly.every((p, i) => side * cross2D(p, poly[(i + 1) % poly.length], poly[(i + 2) % poly.length]) > -1e-6)
}

/** Whether a segment lies outside a polygon and at least `margin` metres away from it. */
export function polygonClearOfSegment(poly: Polygon, a: Point, b: Point, margin: number): boolean {
  if (pointInPolygon(a, poly) || pointInPolygon(b, poly)) return false
  return poly.every((p, i) => {
    const q = poly[(i + 1) % poly.length]
    if (segmentsMeet(p, q, a, b)) return false
    const distance = Math.min(
      pointSegmentDistance(p, a, b),
      pointSegmentDistance(q, a, b),
      pointSegmentDistance(a, p, q),
      pointSegmentDistance(b, p, q),
    )
    return distance >= margin
  })
}
