import { InstancedBufferAttribute, InstancedBufferGeometry, PlaneGeometry } from 'three'
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js'

/**
 * Creates the geometry of particles that fill the air: `count` instances with several quads each. Every instance has
 * four random numbers in the attribute `seed`. Quads reach from -1 to 1, and their z is their index, so that the shader
 * can place each of them separately.
 */
export function createParticleGeometry(count: number, quadsPerInstance: number): InstancedBufferGeometry {
  const squares = Array.from({ length: quadsPerInstance }, (_, i) => new PlaneGeometry(2, 2).translate(0, 0, i))
  const { index, attributes } = mergeGeometries(squares)
  const geometry = new InstancedBufferGeometry().setIndex(index).setAttribute('position', attributes.position)
  geometry.setAttribute('seed', new InstancedBufferAttribute(Float32Array.from({ length: 4 * count }, Math.random), 4))
  geometry.instanceCount = count
  return geometry
}
