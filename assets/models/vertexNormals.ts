import { BufferAttribute, BufferGeometry } from 'three'

/** Computes normals as the game does when it loads a bird. */
export function vertexNormals(positions: Float32Array, triangles: number[]): Float32Array {
  const geometry = new BufferGeometry()
  geometry.setAttribute('position', new BufferAttribute(positions, 3))
  geometry.setIndex(triangles)
  geometry.computeVertexNormals()
  return geometry.getAttribute('normal').array as Float32Array
}
