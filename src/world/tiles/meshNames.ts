import type { Object3D } from 'three'
import { isMesh } from '@/core/threeKinds'
import { materialsOf } from './freeTile'

const TREE_NAMES = /tree|vegetation|plant|foliage|hedge|bush|shrub/i
const TREE_MATERIALS = /tree|vegetation|foliage|plant|leaf|bark|hedge|bush/i

/** Whether an object in a tile's file is a tree. Such trees aren't shown, since the city plants its own. */
export function isTreeElement(object: Object3D): boolean {
  for (let at: Object3D | null = object; at; at = at.parent) if (TREE_NAMES.test(at.name)) return true
  return isMesh(object) && !Array.isArray(object.material) && TREE_MATERIALS.test(object.material.name)
}

/** Removes the duplicates of landmarks in a tile. Their names may differ in case, ".", "_", "-" and spaces. */
export function removeGLTFDuplicates(root: Object3D): void {
  const seen = new Set<string>()
  const copies: Object3D[] = []
  root.traverse((object) => {
    const name = object.name.toLowerCase()
    if (!name.startsWith('landmark_')) return
    const key = name.slice('landmark_'.length).replace(/[._\-\s]/g, '')
    if (seen.has(key)) copies.push(object)
    seen.add(key)
  })
  for (const copy of copies) {
    if (isMesh(copy)) {
      copy.geometry.dispose()
      for (const material of materialsOf(copy)) material.dispose()
    }
    copy.removeFromParent()
  }
}
