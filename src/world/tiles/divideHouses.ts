import type { BufferGeometry, Material, Mesh, Object3D } from 'three'
import { isMesh } from '@/core/threeKinds'
import { BlockMesh, joinMeshes } from '@/render/BlockMesh'
import type { TileTurn } from '../tileSection'

type Building = Mesh<BufferGeometry, Material>

/** World units along the edge of a block that is drawn or left out as a whole. */
const BLOCK = 250

/**
 * From here on only those houses of a tile are drawn that the camera sees, and all of its landmarks in one call. False: the
 * tile has left meanwhile.
 */
export async function divideHouses(tile: Object3D, turn: TileTurn): Promise<boolean> {
  const houses: Building[] = []
  const landmarks: Building[] = []
  tile.traverse((mesh) => {
    if (!isMesh(mesh) || !isPlain(mesh)) return
    const { sharedShaderType } = (mesh.material as Material).userData
    const kind = sharedShaderType === 'landmark' ? landmarks : houses
    kind.push(mesh as Building)
  })
  for (const mesh of houses) {
    if (!(await turn())) return false
    const blocks = new BlockMesh(mesh, BLOCK)
    mesh.parent?.add(blocks)
    mesh.removeFromParent()
  }
  const alike = landmarks.filter(({ geometry }) => layoutOf(geometry) === layoutOf(landmarks[0].geometry))
  if (alike.length < 2) return true
  if (!(await turn())) return false
  joinMeshes(tile, alike)
  return true
}

/** Its look lies in its vertices. */
const isPlain = ({ userData, material }: Mesh): boolean =>
  userData.isBuildingMesh && !Array.isArray(material) && material.userData.isSharedCityShader

const layoutOf = ({ attributes }: BufferGeometry): string =>
  Object.entries(attributes)
    .map(([name, { array, itemSize, normalized }]) => `${name} ${array.constructor.name} ${itemSize} ${normalized}`)
    .sort()
    .join()
