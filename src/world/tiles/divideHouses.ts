import type { BufferGeometry, Material, Mesh, Object3D } from 'three'
import { isMesh } from '@/core/threeKinds'
import { applyDivision, BlockMesh, joinMeshes, mergeMeshes } from '@/render/BlockMesh'
import type { TileTurn } from '../tileSection'
import { divideInWorker } from './tileThread'

type TileMesh = Mesh<BufferGeometry, Material>

/** Size of the blocks that are drawn or skipped as a whole, in world units. */
const BLOCK = 250

/**
 * Makes a tile faster to draw: only those houses are drawn that the camera sees, all landmarks need one draw call, and
 * so do all roads. Returns false if the tile was removed meanwhile.
 */
export async function divideHouses(tile: Object3D, turn: TileTurn): Promise<boolean> {
  const houses: TileMesh[] = []
  const landmarks: TileMesh[] = []
  const roads: TileMesh[] = []
  tile.traverse((mesh) => {
    if (!isMesh(mesh) || Array.isArray(mesh.material) || !mesh.material.userData.isSharedCityShader) return
    const { sharedShaderType } = mesh.material.userData
    if (sharedShaderType === 'road') roads.push(mesh as TileMesh)
    else if (mesh.userData.isBuildingMesh) (sharedShaderType === 'landmark' ? landmarks : houses).push(mesh as TileMesh)
  })
  for (const mesh of houses) {
    const divided = await divideInWorker(mesh.geometry, BLOCK)
    if (!(await turn())) return false
    mesh.parent?.add(new BlockMesh(mesh, applyDivision(mesh.geometry, divided)))
    mesh.removeFromParent()
  }
  if (landmarks.length) {
    if (!(await turn())) return false
    joinMeshes(tile, alike(landmarks))
  }
  if (roads.length > 1) {
    if (!(await turn())) return false
    // Roads lie on pavements and on one another, and write no depth: the lowest have to be drawn first.
    mergeMeshes(tile, alike(roads.sort((a, b) => heightOf(a) - heightOf(b) || a.renderOrder - b.renderOrder)))
  }
  return true
}

/** Height of the lowest point of a mesh in its own coordinates. */
function heightOf({ geometry }: TileMesh): number {
  if (!geometry.boundingBox) geometry.computeBoundingBox()
  return geometry.boundingBox?.min.y ?? 0
}

/** The meshes whose vertices have the same attributes as those of the first. */
const alike = (meshes: readonly TileMesh[]): TileMesh[] =>
  meshes.filter(({ geometry }) => layoutOf(geometry) === layoutOf(meshes[0].geometry))

const layoutOf = ({ attributes }: BufferGeometry): string =>
  Object.entries(attributes)
    .map(([name, { array, itemSize, normalized }]) => `${name} ${array.constructor.name} ${itemSize} ${normalized}`)
    .sort()
    .join()
