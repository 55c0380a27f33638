import type { WebGLRenderer } from 'three'
import { getMaxPixelRatio } from '@/core/device/graphicsQuality'

/** Drawn pixels to one of the page: as sharp as the screen is, and the player's settings allow. */
export const screenPixelRatio = (): number => Math.min(devicePixelRatio || 1, getMaxPixelRatio())

/** A browser allows few contexts and collects them late, so this one is given up at once. */
export function discardRenderer(renderer: WebGLRenderer): void {
  renderer.domElement.remove()
  renderer.dispose()
  renderer.forceContextLoss()
}
