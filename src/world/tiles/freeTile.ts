import type { Material, Mesh, Object3D } from 'three'
import { isMesh, isSkinnedMesh, isTexture } from '@/core/threeKinds'

/**
 * Frees all meshes below an object with everything that they use. For objects that share nothing with others, such as a
 * bird, or a tile that was never shown.
 */
export const freeScene = (scene: Object3D): void => freeMeshes(scene, () => true)

/** Frees all meshes in a section, but not the materials that the whole city shares. */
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

/** Frees a material and its textures, but not the textures in its uniforms, which are shared. */
export function freeMaterial(material: Material): void {
  for (const member of Object.values(material)) if (isTexture(member)) member.dispose()
  material.dispose()
}
