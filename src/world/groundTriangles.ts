import { type Matrix4, type Mesh, Triangle, Vector3 } from 'three'
import { pointInTriangle } from './collision/planar'

/** Of the water or the lawns that a tile brings; they may lie in any kind of mesh. */
export function countTriangles({ geometry: { index, attributes } }: Mesh): number {
  return attributes.position ? Math.floor((index ?? attributes.position).count / 3) : 0
}

/** In the mesh's own frame. */
export function readTriangle({ geometry: { index, attributes } }: Mesh, number: number, { a, b, c }: Triangle): void {
  const first = 3 * number
  a.fromBufferAttribute(attributes.position, index ? index.getX(first) : first)
  b.fromBufferAttribute(attributes.position, index ? index.getX(first + 1) : first + 1)
  c.fromBufferAttribute(attributes.position, index ? index.getX(first + 2) : first + 2)
}

const triangle = new Triangle()
const inMesh = new Vector3()

/** Tells whether a point is over one of these meshes, seen from above. `toMesh` leads from the point's frame to a mesh's. */
export function overAny(meshes: readonly Mesh[], toMesh: (mesh: Mesh) => Matrix4): (point: Vector3) => boolean {
  const all = meshes.map((mesh) => ({ mesh, matrix: toMesh(mesh) }))
  return (point) => all.some(({ mesh, matrix }) => isOver(mesh, inMesh.copy(point).applyMatrix4(matrix)))
}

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
