import { insetPolygon, length2D, type Point, type Polygon, polygonCentroid, signedArea } from '../geometry2d'
import type { BuildingRecord } from '../records'
import type { GeometryAccumulator } from './GeometryAccumulator'

/** Thickness of a parapet, metres. */
const PARAPET_INSET = 0.45

/** Width of wall that a texture covers, metres. Upwards the texture repeats with every storey. */
const WALL_REPEAT = 3
/** Size of the roof area that a texture covers, metres. */
const ROOF_REPEAT = 10

/** Storey height for walls without windows. */
const NO_STOREYS = Number.POSITIVE_INFINITY

/** Direction of a building's axis. Textures of flat roofs follow it. */
interface Axes {
  cos: number
  sin: number
}

interface Corner extends Point {
  y: number
}

/** Adds a building, or a part of one such as a chimney: walls and a roof, without a floor. */
export function emitBuilding(out: GeometryAccumulator, building: BuildingRecord): void {
  const { yBottom, yTop, roofHeight = 0, parapet = 0 } = building
  const outline = ensureCounterClockwise(building.poly)
  // Buildings with a single storey are halls, tanks and chimneys, which have no windows.
  const storey = building.levelCount > 1 ? building.floorHeight || 3 : NO_STOREYS
  const axes = { cos: Math.cos(building.angle), sin: Math.sin(building.angle) }
  const isGable = building.roofShape === 'gable' && outline.length === 4 && roofHeight > 0
  const wallTop = isGable ? yTop : yTop + parapet

  out.setUv1(building.materialIndex + building.seedFract, building.roofIndex + building.levelCount / 20)
  outline.forEach((a, i) => {
    emitWallQuad(out, a, outline[(i + 1) % outline.length], yBottom, wallTop, storey)
  })
  if (isGable) {
    emitGableRoof(out, outline, yTop, yTop + roofHeight, storey)
    return
  }
  if (wallTop > yTop) emitParapet(out, outline, yTop, wallTop, axes)
  const first = out.vertexCount
  for (let i = outline.length - 1; i >= 0; i--) addRoofVertex(out, outline[i], yTop, axes)
  addFan(out, first)
}

/** The outline with corners that turn from +x towards +z. A roof needs them in reverse order to face up. */
const ensureCounterClockwise = (poly: Polygon): Polygon => (signedArea(poly) >= 0 ? poly : poly.toReversed())

/** Adds a wall from a to b. It faces outwards when a and b follow the order of the outline. */
function emitWallQuad(out: GeometryAccumulator, a: Point, b: Point, bottom: number, top: number, storey: number): void {
  const length = length2D(b.x - a.x, b.z - a.z)
  if (length < 1e-6) return
  const nx = (b.z - a.z) / length
  const nz = -(b.x - a.x) / length
  const u = length / WALL_REPEAT
  const first = out.vertexCount
  out.addVertex(a.x, bottom, a.z, nx, 0, nz, 0, bottom / storey)
  out.addVertex(a.x, top, a.z, nx, 0, nz, 0, top / storey)
  out.addVertex(b.x, top, b.z, nx, 0, nz, u, top / storey)
  out.addVertex(b.x, bottom, b.z, nx, 0, nz, u, bottom / storey)
  addFan(out, first)
}

/** Adds the top and the inner side of a parapet. A roof too small for them keeps only the outer side. */
function emitParapet(out: GeometryAccumulator, outline: Polygon, roof: number, top: number, axes: Axes): void {
  const inner = insetPolygon(outline, PARAPET_INSET)
  if (!inner) return
  outline.forEach((corner, i) => {
    const next = (i + 1) % outline.length
    const first = out.vertexCount
    for (const p of [corner, inner[i], inner[next], outline[next]]) addRoofVertex(out, p, top, axes)
    addFan(out, first)
    emitWallQuad(out, inner[next], inner[i], roof, top, NO_STOREYS)
  })
}

function emitGableRoof(out: GeometryAccumulator, outline: Polygon, eaves: number, ridge: number, storey: number): void {
  const [p0, p1, p2, p3] = outline.map((p) => ({ ...p, y: eaves }))
  // The ridge runs along the longer side, from above the edge d–a to above the edge b–c.
  const isAlongFirst = length2D(p1.x - p0.x, p1.z - p0.z) >= length2D(p2.x - p1.x, p2.z - p1.z)
  const [a, b, c, d] = isAlongFirst ? [p0, p1, p2, p3] : [p1, p2, p3, p0]
  const start = { ...polygonCentroid([d, a]), y: ridge }
  const end = { ...polygonCentroid([b, c]), y: ridge }
  emitSlope(out, [a, start, end, b])
  emitSlope(out, [c, end, start, d])
  emitGableEnd(out, [start, a, d], storey)
  emitGableEnd(out, [end, c, b], storey)
}

/** Least upward part of a roof slope's normal. The building shader draws faces below 0.3 as walls with windows. */
const LEAST_SLOPE_UP = 0.4

/**
 * Adds a slope, from a corner at the eaves up to the ridge, along it and down again. Its texture follows the ridge and is
 * measured down the slope, so that rows of tiles are level, and as high on steep roofs as on flat ones.
 */
function emitSlope(out: GeometryAccumulator, corners: [Corner, Corner, Corner, Corner]): void {
  const first = out.vertexCount
  const normal = tiltUp(faceNormal(corners))
  const [, start, end] = corners
  const length = length2D(end.x - start.x, end.z - start.z) || 1
  const cos = (end.x - start.x) / length
  const sin = (end.z - start.z) / length
  for (const { x, y, z } of corners) {
    const down = Math.hypot((z - start.z) * cos - (x - start.x) * sin, start.y - y)
    out.addVertex(x, y, z, normal.x, normal.y, normal.z, (x * cos + z * sin) / ROOF_REPEAT, down / ROOF_REPEAT)
  }
  addFan(out, first)
}

/**
 * Adds the triangular end of a gabled roof, from the ridge down to both eaves. Its windows are counted from the middle.
 */
function emitGableEnd(out: GeometryAccumulator, [top, right, left]: Corner[], storey: number): void {
  const first = out.vertexCount
  const { x, y, z } = faceNormal([top, right, left])
  const half = length2D(right.x - top.x, right.z - top.z) / WALL_REPEAT
  out.addVertex(top.x, top.y, top.z, x, y, z, 0, top.y / storey)
  out.addVertex(right.x, right.y, right.z, x, y, z, half, right.y / storey)
  out.addVertex(left.x, left.y, left.z, x, y, z, -half, left.y / storey)
  addFan(out, first)
}

function addRoofVertex(out: GeometryAccumulator, { x, z }: Point, y: number, { cos, sin }: Axes): void {
  const u = (x * cos + z * sin) / ROOF_REPEAT
  const v = (z * cos - x * sin) / ROOF_REPEAT
  out.addVertex(x, y, z, 0, 1, 0, u, v)
}

/** Fills the convex face whose corners are the vertices from `first` on. */
function addFan(out: GeometryAccumulator, first: number): void {
  for (let i = first + 2; i < out.vertexCount; i++) out.addTriangle(first, i - 1, i)
}

/**
 * Tilts the normal of a roof slope up to at least `LEAST_SLOPE_UP`. The slopes of a wedge-shaped house are twisted, and
 * the normal at their steep end would make them walls.
 */
function tiltUp(normal: { x: number; y: number; z: number }): { x: number; y: number; z: number } {
  if (normal.y >= LEAST_SLOPE_UP) return normal
  const flat = Math.sqrt(1 - LEAST_SLOPE_UP ** 2) / (Math.hypot(normal.x, normal.z) || 1)
  return { x: normal.x * flat, y: LEAST_SLOPE_UP, z: normal.z * flat }
}

/** Unit normal of a face, towards the side from which its corners turn counter-clockwise. */
function faceNormal([a, b, c]: Corner[]): { x: number; y: number; z: number } {
  const [ux, uy, uz] = [b.x - a.x, b.y - a.y, b.z - a.z]
  const [vx, vy, vz] = [c.x - a.x, c.y - a.y, c.z - a.z]
  const [x, y, z] = [uy * vz - uz * vy, uz * vx - ux * vz, ux * vy - uy * vx]
  const length = Math.hypot(x, y, z) || 1
  return { x: x / length, y: y / length, z: z / length }
}
