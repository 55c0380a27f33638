import { type Matrix4, type Mesh, Triangle, Vector3 } from 'three'
import { hashIntToUnit } from '@/core/prng'
import { pointInTriangle } from '../collision/planar'
import { countTriangles, readTriangle } from '../waterTriangles'

const SMOKE_PLUMES_PER_TILE = 3
const ATTEMPTS = 8
/** A plume stands at most so far from the tile's centre, to the east or west and to the north or south. Metres. */
const SMOKE_SPREAD = 600
/** Least height of a plume's foot above the ground, metres. */
const SMOKE_BASE_HEIGHT = 40

const triangle = new Triangle()
const inMesh = new Vector3()

/**
 * Where a tile's plumes rise, from the tile's origin: always in the same places, and never out of the water, parks and
 * gardens that are given as `open`.
 */
export function placePlumes(
  open: readonly Mesh[],
  { column, row }: { column: number; row: number },
  toMesh: (mesh: Mesh) => Matrix4,
): Vector3[] {
  const empty = open.map((mesh) => ({ mesh, matrix: toMesh(mesh) }))
  const plumes: Vector3[] = []
  for (let plume = 0; plume < SMOKE_PLUMES_PER_TILE; plume++) {
    for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
      const seed = 7919 * column + 1301 * row + 3571 * plume + 131071 * attempt
      const foot = new Vector3(
        2 * (hashIntToUnit(seed) - 0.5) * SMOKE_SPREAD,
        SMOKE_BASE_HEIGHT + 30 * hashIntToUnit(seed + 2003),
        2 * (hashIntToUnit(seed + 997) - 0.5) * SMOKE_SPREAD,
      )
      if (empty.some(({ mesh, matrix }) => isOver(mesh, inMesh.copy(foot).applyMatrix4(matrix)))) continue
      plumes.push(foot)
      break
    }
  }
  return plumes
}

/** Seen from above. `point` is in the mesh's frame. */
function isOver(mesh: Mesh, { x, z }: Vector3): boolean {
  const triangles = countTriangles(mesh)
  if (!triangles) return false
  if (!mesh.geometry.boundingBox) mesh.geometry.computeBoundingBox()
  const { min, max } = mesh.geometry.boundingBox ?? { min: mesh.position, max: mesh.position }
  if (x < min.x || x > max.x || z < min.z || z > max.z) return false
  for (let i = 0; i < triangles; i++) {
    readTriangle(mesh, i, triangle)
    const { a, b, c } = triangle
    if (pointInTriangle(x, z, a.x, a.z, b.x, b.z, c.x, c.z)) return true
  }
  return false
}
