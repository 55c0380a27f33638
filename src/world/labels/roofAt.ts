import { type Object3D, Raycaster, Vector3 } from 'three'
import { isMesh } from '@/core/threeKinds'
import { isBuildingMesh } from '../collision/isBuildingMesh'
import type { Spot } from './streetNames'

const SKY = 2000
const caster = new Raycaster(new Vector3(), new Vector3(0, -1, 0))

/** Height of the highest house at a position on a tile, or null if there is none. */
export function roofAt({ x, z }: Spot, tile: Object3D): number | null {
  const houses: Object3D[] = []
  tile.traverse((object) => {
    if (isMesh(object) && isBuildingMesh(object)) houses.push(object)
  })
  caster.ray.origin.set(x, SKY, z)
  const [highest] = caster.intersectObjects(houses, false)
  return highest ? highest.point.y : null
}
