import type { BufferGeometry, Material, Mesh, Object3D } from 'three'
import { isMesh } from '@/core/threeKinds'
import { BlockMesh } from '@/render/BlockMesh'
import type { TileTurn } from '../tileSection'

/** World units along the edge of a block that is drawn or left out as a whole. */
const BLOCK = 250

/** From here on only those houses of a tile are drawn that the camera sees. False: the tile has left meanwhile. */
export async function divideHouses(tile: Object3D, turn: TileTurn): Promise<boolean> {
  const houses: Mesh<BufferGeometry, Material>[] = []
  tile.traverse((mesh) => {
    if (isMesh(mesh) && isPlain(mesh)) houses.push(mesh as Mesh<BufferGeometry, Material>)
  })
  for (const mesh of houses) {
    if (!(await turn())) return false
    const blocks = new BlockMesh(mesh, BLOCK)
    mesh.parent?.add(blocks)
    mesh.removeFromParent()
  }
  return true
}

/** Its look lies in its vertices. Landmarks have materials of their own, and are looked for by their meshes. */
const isPlain = ({ userData, material }: Mesh): boolean =>
  userData.isBuildingMesh && !Array.isArray(material) && material.userData.isSharedCityShader
