import { InstancedBufferAttribute, InstancedBufferGeometry, PlaneGeometry } from 'three'
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js'

/**
 * For what fills the air: `count` times four random numbers (`seed`), each for a sheaf of squares. These reach from -1 to 1,
 * and their z numbers them, so that the shader can put each elsewhere.
 */
export function createSheaves(count: number, sheaf: number): InstancedBufferGeometry {
  const squares = Array.from({ length: sheaf }, (_, i) => new PlaneGeometry(2, 2).translate(0, 0, i))
  const { index, attributes } = mergeGeometries(squares)
  const geometry = new InstancedBufferGeometry().setIndex(index).setAttribute('position', attributes.position)
  geometry.setAttribute('seed', new InstancedBufferAttribute(Float32Array.from({ length: 4 * count }, Math.random), 4))
  geometry.instanceCount = count
  return geometry
}
