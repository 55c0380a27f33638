import { getCityConfig } from '@/core/cities'
import { bakeForcefields, type SolidMesh } from '@/world/collision/bakeForcefields'
import { mergeForcefieldConfig } from '@/world/collision/forcefieldConfig'
import type { MapCityId } from '../landmarks'
import { landmarkNode } from './tileScene'
import { tileIO } from './writeTile'

/**
 * Bakes the walls of a tile from its finished file, so that they match the vertices which the compression has rounded.
 */
export async function bakeWalls(tile: Uint8Array, city: MapCityId, centre: { x: number; z: number }): Promise<object> {
  const document = await (await tileIO()).readBinary(tile)
  const replaced = Object.keys(getCityConfig(city).customModels ?? {}).map(landmarkNode)
  const meshes = document
    .getRoot()
    .listMeshes()
    .filter((mesh) => !replaced.includes(mesh.getName()))
    .flatMap((mesh) => mesh.listPrimitives())
    .flatMap((primitive): SolidMesh[] => {
      const position = primitive.getAttribute('POSITION')?.getArray()
      const index = primitive.getIndices()?.getArray()
      const isBuilding = primitive.getMaterial()?.getName() === 'generic'
      if (!isBuilding || !(position instanceof Float32Array)) return []
      return [{ position, index: index instanceof Uint16Array || index instanceof Uint32Array ? index : null }]
    })
  return bakeForcefields(meshes, centre, mergeForcefieldConfig(city))
}
