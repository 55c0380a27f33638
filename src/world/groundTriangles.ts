import { type Matrix4, type Mesh, Triangle, Vector3 } from 'three'
import { pointInTriangle } from './collision/planar'

/** Number of triangles in a mesh, with or without an index. */
export function countTriangles({ geometry: { index, attributes } }: Mesh): number {
  return attributes.position ? Math.floor((index ?? attributes.position).count / 3) : 0
}

/** Writes the corners of a triangle to the last parameter, in the coordinates of the mesh. */
export function readTriangle({ geometry: { index, attributes } }: Mesh, number: number, { a, b, c }: Triangle): void {
  const first = 3 * number
  a.fromBufferAttribute(attributes.position, index ? index.getX(first) : first)
  b.fromBufferAttribute(attributes.position, index ? index.getX(first + 1) : first + 1)
  c.fromBufferAttribute(attributes.position, index ? index.getX(first + 2) : first + 2)
}

const inMesh = new Vector3()

/**
 * Returns a function that says whether a point is over one of the meshes, seen from above. `toMesh` returns the matrix
 * from the point's coordinates to those of a mesh.
 */
export function overAny(meshes: readonly Mesh[], toMesh: (mesh: Mesh) => Matrix4): (point: Vector3) => boolean {
  const all = meshes.map((mesh) => ({ isOver: createHitTest(mesh), matrix: toMesh(mesh) }))
  return (point) => all.some(({ isOver, matrix }) => isOver(inMesh.copy(point).applyMatrix4(matrix)))
}

/**
 * Returns a function that says whether a point is over the mesh. It reads the corners only once: a river has a thousand
 * triangles, and each is compared with a hundred points.
 */
function createHitTest(mesh: Mesh): (point: Vector3) => boolean {
  if (!countTriangles(mesh)) return () => false
  if (!mesh.geometry.boundingBox) mesh.geometry.computeBoundingBox()
  const { min, max } = mesh.geometry.boundingBox ?? { min: mesh.position, max: mesh.position }
  let corners: Float32Array | undefined
  return ({ x, z }) => {
    if (x < min.x || x > max.x || z < min.z || z > max.z) return false
    corners ??= cornersFromAbove(mesh)
    for (let i = 0; i < corners.length; i += 6) {
      const az = corners[i + 1]
      const bz = corners[i + 3]
      const cz = corners[i + 5]
      if ((az < z && bz < z && cz < z) || (az > z && bz > z && cz > z)) continue
      if (pointInTriangle(x, z, corners[i], az, corners[i + 2], bz, corners[i + 4], cz)) return true
    }
    return false
  }
}

/** x and z of the corners of all triangles, six numbers per triangle. */
function cornersFromAbove(mesh: Mesh): Float32Array {
  const triangle = new Triangle()
  const corners = new Float32Array(6 * countTriangles(mesh))
  for (let i = 0; i < corners.length; i += 6) {
    readTriangle(mesh, i / 6, triangle)
    const { a, b, c } = triangle
    corners.set([a.x, a.z, b.x, b.z, c.x, c.z], i)
  }
  return corners
}
