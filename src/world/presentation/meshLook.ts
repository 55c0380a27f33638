import {
  Box3,
  BufferAttribute,
  type BufferGeometry,
  type Material,
  type Mesh,
  type Object3D,
  type ShaderMaterial,
  Vector3,
} from 'three'
import { isTexture } from '@/core/threeKinds'

const box = new Box3()
const center = new Vector3()

/**
 * A pseudo-random number in [0, 1) that depends only on the position of a mesh. The matrices of its parents must be up
 * to date.
 */
export function getMeshSeed(object: Object3D): number {
  box.setFromObject(object).getCenter(center)
  const value = 43758.5453 * Math.sin(12.9898 * center.x + 78.233 * center.z + 37.719 * center.y)
  return value - Math.floor(value)
}

/**
 * Makes a building's own material take its seed from the vertices, or from the building's position if the vertices have
 * none.
 */
export function applyBuildingSeed(mesh: Mesh, material: ShaderMaterial): void {
  const inVertices = mesh.geometry.hasAttribute('uv1')
  const { uniforms, defines } = material
  if (!inVertices && uniforms.buildingSeed) uniforms.buildingSeed.value = getMeshSeed(mesh)

  const before = Object.keys(defines).length
  const changed = inVertices && defines.USE_UV2_SEED !== ''
  if (inVertices) defines.USE_UV2_SEED = ''
  else delete defines.USE_UV2_SEED
  delete defines.USE_BUILDING_SEED_ATTRIBUTE
  if (changed || Object.keys(defines).length !== before) material.needsUpdate = true
}

/**
 * Prevents flickering where roads lie on the ground and on one another: each road gets one of eleven render orders.
 * Roads write no depth, so they never hide a house.
 */
export function applyRoadDepthBias(mesh: Mesh, material: Material): void {
  material.polygonOffset = true
  material.polygonOffsetFactor = -1.5
  material.polygonOffsetUnits = -2
  material.depthTest = true
  material.depthWrite = false
  mesh.renderOrder = 100 + Math.floor((100 * Math.floor(11 * getMeshSeed(mesh))) / 11)
}

/** Adds texture coordinates to a geometry, projected from above, with one unit for 100 metres. */
export function generateSimpleUVs(geometry: BufferGeometry): void {
  const positions = geometry.getAttribute('position')
  const uvs = new Float32Array(2 * positions.count)
  for (let i = 0; i < positions.count; i++) {
    uvs[2 * i] = 0.01 * positions.getX(i)
    uvs[2 * i + 1] = 0.01 * positions.getZ(i)
  }
  geometry.setAttribute('uv', new BufferAttribute(uvs, 2))
}

/** Makes a cloned material use the textures of the original, because cloning has copied them. */
export function restoreSharedTextures(clone: ShaderMaterial, source: ShaderMaterial): void {
  for (const [name, { value }] of Object.entries(source.uniforms)) {
    if (isTexture(value)) clone.uniforms[name].value = value
  }
}

/** Creates a copy of a shared material for one mesh, which is freed together with the mesh. */
export function ownCopy(shared: ShaderMaterial): ShaderMaterial {
  const copy = shared.clone()
  restoreSharedTextures(copy, shared)
  copy.userData.isSharedCityShader = false
  return copy
}
