import { type Matrix4, type Mesh, Vector3 } from 'three'
import { hashIntToUnit } from '@/core/prng'
import { overAny } from '../groundTriangles'

const SMOKE_PLUMES_PER_TILE = 3
const ATTEMPTS = 8
/** Greatest distance of a plume from the tile's centre along x and along z, in metres. */
const SMOKE_SPREAD = 600
/** Least height of a plume's lower end above the ground, in metres. */
const SMOKE_BASE_HEIGHT = 40

/**
 * The positions of a tile's plumes, relative to the tile's origin. They are the same on every visit, and never above
 * the meshes in `open`: water, parks and gardens.
 */
export function placePlumes(
  open: readonly Mesh[],
  { column, row }: { column: number; row: number },
  toMesh: (mesh: Mesh) => Matrix4,
): Vector3[] {
  const isOpen = overAny(open, toMesh)
  const plumes: Vector3[] = []
  for (let plume = 0; plume < SMOKE_PLUMES_PER_TILE; plume++) {
    for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
      const seed = 7919 * column + 1301 * row + 3571 * plume + 131071 * attempt
      const foot = new Vector3(
        2 * (hashIntToUnit(seed) - 0.5) * SMOKE_SPREAD,
        SMOKE_BASE_HEIGHT + 30 * hashIntToUnit(seed + 2003),
        2 * (hashIntToUnit(seed + 997) - 0.5) * SMOKE_SPREAD,
      )
      if (isOpen(foot)) continue
      plumes.push(foot)
      break
    }
  }
  return plumes
}
