import type { Mesh, Triangle } from 'three'

/** Of the water that a tile brings; it may lie in any kind of mesh. */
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
