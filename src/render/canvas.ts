import type { WebGLRenderer } from 'three'
import { getMaxPixelRatio } from '@/core/device/graphicsQuality'

/** Device pixels per CSS pixel: those of the screen, limited by the player's graphics settings. */
export const screenPixelRatio = (): number => Math.min(devicePixelRatio || 1, getMaxPixelRatio())

/**
 * Removes a renderer with its canvas and frees its WebGL context at once. Browsers allow only a few contexts and
 * collect unused ones late.
 */
export function discardRenderer(renderer: WebGLRenderer): void {
  renderer.domElement.remove()
  renderer.dispose()
  renderer.forceContextLoss()
}
