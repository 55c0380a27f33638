import type { Object3D } from 'three'
import { isMesh, isShaderMaterial } from '@/core/threeKinds'
import { materialsOf } from '../tiles/freeTile'

/**
 * Buildings and statues close to the camera thin out while the bird sits on a roof, at 0 not at all. Whoever joins them
 * meanwhile may have copied the material of one that does, so all of them are told each time.
 */
export function setPerchFade(container: Object3D | null, amount: number): void {
  container?.traverse((mesh) => {
    if (!isMesh(mesh)) return
    for (const material of materialsOf(mesh)) {
      const fade = isShaderMaterial(material) && material.uniforms.perchFadeActive
      if (fade) fade.value = amount
    }
  })
}
