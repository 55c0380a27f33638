import type { Material, Mesh, Object3D } from 'three'
import { isMesh, isSkinnedMesh, isTexture } from '@/core/threeKinds'

/** Frees all meshes below, with all that they hold: a tile that never came to stand in the city, a bird. */
export const freeScene = (scene: Object3D): void => freeMeshes(scene, () => true)

/** Frees all that stands in a section, but not the materials that the whole city shares. */
export const freeSection = (container: Object3D): void =>
  freeMeshes(container, (material) => !material.userData.isSharedCityShader)

function freeMeshes(root: Object3D, isOwn: (material: Material) => boolean): void {
  root.traverse((object) => {
    if (!isMesh(object)) return
    object.dispose()
    object.geometry.dispose()
    if (isSkinnedMesh(object)) object.skeleton.dispose()
    for (const material of materialsOf(object)) if (isOwn(material)) freeMaterial(material)
  })
  root.clear()
}

export const materialsOf = ({ material }: Mesh): Material[] => (Array.isArray(material) ? material : [material])

/** Frees it with the textures that it holds itself. Those among its uniforms belong to others. */
export function freeMaterial(material: Material): void {
  for (const member of Object.values(material)) if (isTexture(member)) member.dispose()
  material.dispose()
}
