import type { Object3D } from 'three'
import { isMesh, isShaderMaterial } from '@/core/threeKinds'
import { materialsOf } from '../tiles/freeTile'

/**
 * Makes buildings and statues near the camera partly transparent while the bird sits on a roof. `amount`: 0 is off, 1
 * the full effect. All materials are updated each time, because a new one may be the copy of a material with the
 * effect.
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
