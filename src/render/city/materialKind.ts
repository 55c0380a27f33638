export type MaterialKind = 'building' | 'landmark' | 'tree' | 'water' | 'water_open' | 'grass' | 'road'

const TREE_MESH = /tree|plant|foliage|hedge|bush|shrub/i
const TREE_MATERIAL = /tree|foliage|plant|leaf|bark|hedge|bush/i

export const isTreeElement = (meshName = '', materialName = '') =>
  TREE_MESH.test(meshName) || TREE_MATERIAL.test(materialName)

/**
 * The kind of material for a mesh, derived from its name and the name of its material. The order of the checks matters:
 * a hedge on water is a tree.
 */
export function materialKind(materialName = '', meshName = '', openWater = false): MaterialKind {
  if (isTreeElement(meshName, materialName)) return 'tree'
  if (/water_protected/i.test(materialName)) return openWater ? 'water_open' : 'water'
  if (/grass|forest|vegetation/i.test(materialName)) return 'grass'
  if (/road_protected/i.test(materialName) || /road/i.test(meshName)) return 'road'
  return 'building'
}
