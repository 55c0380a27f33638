import { BufferAttribute, BufferGeometry, Group, Mesh } from 'three'
import { GameConstants } from '@/core/GameConstants'
import { encodeForcefields } from './bakedForcefields'
import { computeBuildingForcefields } from './extractForcefields'
import type { ForcefieldConfig } from './forcefieldConfig'

/** A building mesh of a tile's file, metres from the tile's middle, y 0 on the ground. */
export interface SolidMesh {
  position: Float32Array
  index?: Uint16Array | Uint32Array | null
}

/**
 * Makes the file that goes beside a tile: `<tile key>_forcefields.json`, as a record for JSON. The game takes its walls
 * from there, phones have no others. `center` is the tile's middle in the world. Give the meshes as the tile's file
 * holds them, without those that a custom model replaces: those never get a wall in the game.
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
