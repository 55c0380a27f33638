import { type Box3, type Object3D, Vector3 } from 'three'
import { isMesh } from '@/core/threeKinds'

const corner = new Vector3()

/**
 * Centre of the topmost part of a model, where a sign appears to stand on it. `box` is the model's bounding box in the
 * world.
 */
export function topBandCentroid(root: Object3D, box: Box3): { x: number; z: number } {
  const from = box.max.y - Math.max(0.02 * (box.max.y - box.min.y), 1)
  let [x, z, count] = [0, 0, 0]
  root.traverse((mesh) => {
    if (!isMesh(mesh)) return
    const positions = mesh.geometry.getAttribute('position')
    for (let i = 0; i < (positions?.count ?? 0); i++) {
      corner.fromBufferAttribute(positions, i).applyMatrix4(mesh.matrixWorld)
      if (corner.y < from) continue
      x += corner.x
      z += corner.z
      count++
    }
  })
  return count ? { x: x / count, z: z / count } : { x: (box.min.x + box.max.x) / 2, z: (box.min.z + box.max.z) / 2 }
}
