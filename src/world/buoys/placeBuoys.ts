import { type Matrix4, type Mesh, Triangle, Vector3 } from 'three'
import { seededRandom } from '@/core/prng'
import { countTriangles, overAny, readTriangle } from '../groundTriangles'

export const MOST_BUOYS = 8
const ATTEMPTS = 20 * MOST_BUOYS
/** Area of the smallest triangle of water on which a buoy may float, in square metres. */
const SMALLEST_WATER = 50
/** Least distance between two buoys in metres. */
const LEAST_SPACING = 200
/** Least width of the water on each side of a buoy in metres, so that ships can pass. */
const LEAST_ROOM = 30

const triangle = new Triangle()

/**
 * The positions of a tile's buoys, relative to its centre. They depend only on the tile and its water, so they are the
 * same on every visit. `toTile` returns the matrix from a mesh to the tile.
 */
export function placeBuoys(
  water: readonly Mesh[],
  { column, row }: { column: number; row: number },
  tileSize: number,
  toTile: (mesh: Mesh) => Matrix4,
): Vector3[] {
  const buoys: Vector3[] = []
  const isWet = overAny(water, (mesh) => toTile(mesh).invert())
  const hasRoom = ({ x, y, z }: Vector3) =>
    [-LEAST_ROOM, LEAST_ROOM].every((d) => isWet(new Vector3(x + d, y, z)) && isWet(new Vector3(x, y, z + d)))
  for (const mesh of water) {
    const triangles = countTriangles(mesh)
    if (triangles < 3) continue
    const matrix = toTile(mesh)
    for (let attempt = 0; attempt < ATTEMPTS && buoys.length < MOST_BUOYS; attempt++) {
      const seed = 73.1 * column + 149.3 * row + 31.7 * attempt
      if (seededRandom(seed + 0.5) > 0.3) continue
      readTriangle(mesh, Math.floor(seededRandom(seed) * triangles), triangle)
      if (triangle.getArea() < SMALLEST_WATER) continue
      const place = triangle.getMidpoint(new Vector3()).applyMatrix4(matrix)
      const isOnTile = Math.max(Math.abs(place.x), Math.abs(place.z)) <= tileSize / 2
      const isFree = buoys.every(({ x, z }) => Math.hypot(x - place.x, z - place.z) >= LEAST_SPACING)
      if (isOnTile && isFree && hasRoom(place)) buoys.push(place)
    }
  }
  return buoys
}
