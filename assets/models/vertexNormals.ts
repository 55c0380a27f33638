import { BufferAttribute, BufferGeometry } from 'three'

/** The normals that the game computes for itself when it loads a bird. */
export function vertexNormals(positions: Float32Array, triangles: number[]): Float32Array {
  const geometry = new BufferGeometry()
  geometry.setAttribute('position', new BufferAttribute(positions, 3))
  geometry.setIndex(triangles)
  geometry.computeVertexNormals()
  return geometry.getAttribute('normal').array as Float32Array
}
