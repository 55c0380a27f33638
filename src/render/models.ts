import { BufferGeometry, Float32BufferAttribute, type Mesh, type Object3D } from 'three'
import { DRACOLoader } from 'three/addons/loaders/DRACOLoader.js'
import { type GLTF, GLTFLoader } from 'three/addons/loaders/GLTFLoader.js'
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js'
import { isMesh } from '@/core/threeKinds'

/** Provides a model loader that can read compressed models, and frees it when `work` has finished. */
export async function withModelLoader<Result>(work: (loader: GLTFLoader) => Promise<Result>): Promise<Result> {
  const draco = new DRACOLoader().setDecoderPath('./draco/')
  try {
    return await work(new GLTFLoader().setDRACOLoader(draco))
  } finally {
    draco.dispose()
  }
}

export const readModel = (path: string): Promise<GLTF> => withModelLoader((loader) => loader.loadAsync(path))

/** Merges all meshes of a model into one geometry, each in its place. Returns null if there are none. */
export function shapeOf(model: Object3D | null): BufferGeometry | null {
  const parts: BufferGeometry[] = []
  model?.updateWorldMatrix(true, true)
  model?.traverse((part) => {
    if (isMesh(part)) parts.push(shapeInPlace(part))
  })
  return parts.length ? mergeGeometries(parts) : null
}

/**
 * Geometry of a mesh in world space. Packed or interleaved attributes are converted to plain floats, so that geometries
 * can be merged.
 */
function shapeInPlace({ geometry, matrixWorld }: Mesh): BufferGeometry {
  if (!geometry.attributes.normal) geometry.computeVertexNormals()
  const { index, attributes } = geometry
  const { count } = attributes.position
  const shape = new BufferGeometry()
  for (const name of ['position', 'normal']) {
    const numbers = Array.from({ length: 3 * count }, (_, i) => attributes[name].getComponent(Math.floor(i / 3), i % 3))
    shape.setAttribute(name, new Float32BufferAttribute(numbers, 3))
  }
  const corners = Array.from(index ? index.array : Array(count).keys())
  const isMirrored = matrixWorld.determinant() < 0 // mirroring turns the faces inwards
  return shape.setIndex(isMirrored ? corners.reverse() : corners).applyMatrix4(matrixWorld)
}
