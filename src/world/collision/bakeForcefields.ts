import { BufferAttribute, BufferGeometry, Group, Mesh } from 'three'
import { GameConstants } from '@/core/GameConstants'
import { encodeForcefields } from './bakedForcefields'
import { computeBuildingForcefields } from './extractForcefields'
import type { ForcefieldConfig } from './forcefieldConfig'

/** A building mesh as in a tile's file. Positions are metres from the tile's centre, with y = 0 on the ground. */
export interface SolidMesh {
  position: Float32Array
  index?: Uint16Array | Uint32Array | null
}

/**
 * Creates the content of `<tile key>_forcefields.json`, from which the game loads the walls of a tile. Phones have no
 * other walls. `center` is the tile's centre in the world. Pass the meshes as they are in the tile's file, but without
 * landmarks that a custom model replaces: these never get walls in the game.
 */
export async function bakeForcefields(
  meshes: readonly SolidMesh[],
  center: { x: number; z: number },
  config: ForcefieldConfig,
): Promise<object> {
  const tile = new Group()
  tile.position.set(center.x, 2 * GameConstants.SCENE.GROUND_LEVEL_OFFSET, center.z)
  for (const { position, index } of meshes) {
    const geometry = new BufferGeometry().setAttribute('position', new BufferAttribute(position, 3))
    if (index) geometry.setIndex(new BufferAttribute(index, 1))
    tile.add(new Mesh(geometry))
  }
  const { circles } = await computeBuildingForcefields({ rootObject: tile, config, isBuildingMesh: () => true })
  return encodeForcefields(circles ?? [], config, center)
}
