import { Earcut } from 'three/src/extras/Earcut.js'
import { length2D, type Point, type Polygon, type Polyline } from '../geometry2d'
import type { ShoreSegment } from '../records'
import type { GeometryAccumulator } from './GeometryAccumulator'

/** Height of grass above the ground, metres. */
export const PROC_GRASS_Y = 0.12
/** Height of roads and paving above the ground, metres. */
export const PROC_ROAD_Y = 0.25
/** Height of footpaths above the ground, metres. */
export const PROC_PATH_Y = 0.28
/** Height of water above the ground, metres. */
export const PROC_WATER_Y = -0.6
/** Height of the lower edge of a shore above the ground, metres. */
const PROC_SKIRT_BOTTOM_Y = -1.4

/** Length of road that a texture covers, metres. */
const ROAD_REPEAT = 256
/** Repeats of the textures of grass and water for each metre. */
const GROUND_UV = 1 / 40

/**
 * Adds a ribbon along a line. The texture coordinates of roads are places along and across them, for their markings;
 * those of paths are 0.
 */
export function emitRoadStrip(out: GeometryAccumulator, points: Polyline, width: number, isRoad = true): void {
  const y = isRoad ? PROC_ROAD_Y : PROC_PATH_Y
  const last = points.length - 1
  let along = 0
  let isFirst = true
  for (let i = 0; i <= last; i++) {
    const p = points[i]
    const before = points[Math.max(i - 1, 0)]
    const after = points[Math.min(i + 1, last)]
    const length = length2D(after.x - before.x, after.z - before.z)
    if (length < 1e-6) continue
    const sideX = -(after.z - before.z) / length
    const sideZ = (after.x - before.x) / length
    const step = length2D(p.x - before.x, p.z - before.z)
    along += step

    // In a bend the ribbon is cut at an angle: the cut has to be wider, so that the edges stay parallel.
    let reach = width / 2
    if (i > 0 && i < last) {
      const cos = step ? Math.abs((sideZ * (p.x - before.x) - sideX * (p.z - before.z)) / step) : 0
      reach *= Math.min(2, 1 / Math.max(0.5, cos || 1))
    }
    const u = isRoad ? along / ROAD_REPEAT : 0
    const left = out.vertexCount
    out.addVertex(p.x + sideX * reach, y, p.z + sideZ * reach, 0, 1, 0, u, 0)
    out.addVertex(p.x - sideX * reach, y, p.z - sideZ * reach, 0, 1, 0, u, isRoad ? 1 : 0)
    if (!isFirst) {
      out.addTriangle(left - 2, left + 1, left - 1)
      out.addTriangle(left - 2, left, left + 1)
    }
    isFirst = false
  }
}

/** Adds a flat polygon with holes. Paving has a `uvScale` of 0, by which the shader tells it from roads. */
export function emitFlatPolygon(
  out: GeometryAccumulator,
  poly: Polygon,
  y: number,
  holes: readonly Polygon[] = [],
  uvScale = GROUND_UV,
): void {
  if (poly.length < 3) return
  const rings = [poly, ...holes.filter((hole) => hole.length >= 3)]
  const flat: number[] = []
  const holeStarts: number[] = []
  const first = out.vertexCount
  for (const ring of rings) {
    if (ring !== poly) holeStarts.push(flat.length / 2)
    for (const { x, z } of ring) {
      flat.push(x, z)
      out.addVertex(x, y, z, 0, 1, 0, x * uvScale, z * uvScale)
    }
  }
  const corners = Earcut.triangulate(flat, holeStarts) // these triangles face down
  for (let i = 0; i < corners.length; i += 3) {
    out.addTriangle(first + corners[i], first + corners[i + 2], first + corners[i + 1])
  }
}

/** Adds the shore between the grass and the water below it, visible from both sides. */
export function emitSkirtQuad(out: GeometryAccumulator, { a, b }: ShoreSegment): void {
  const length = length2D(b.x - a.x, b.z - a.z)
  if (length < 1e-6) return
  const nx = (b.z - a.z) / length
  const nz = -(b.x - a.x) / length
  const first = out.vertexCount
  const addCorner = ({ x, z }: Point, y: number, u: number, v: number) => out.addVertex(x, y, z, nx, 0, nz, u, v)
  addCorner(a, PROC_GRASS_Y, 0, 0)
  addCorner(b, PROC_GRASS_Y, length * GROUND_UV, 0)
  addCorner(b, PROC_SKIRT_BOTTOM_Y, length * GROUND_UV, 1)
  addCorner(a, PROC_SKIRT_BOTTOM_Y, 0, 1)
  for (const [i, j, k] of [
    [0, 2, 1],
    [0, 3, 2],
    [0, 1, 2],
    [0, 2, 3],
  ]) {
    out.addTriangle(first + i, first + j, first + k)
  }
}
