import { CanvasTexture, type Scene, type WebGLRenderer } from 'three'
import type { AspectPreset } from '../params/aspectPresets'
import type { CapsuleParams } from '../params/capsuleParams'
import { paintSky } from './paintSky'

/**
 * Longest side of the sky's canvas, pixels. For larger pictures the sky is enlarged, which is invisible since it is
 * soft.
 */
const LARGEST = 8192

/**
 * The painted sky behind the scene. It is laid out in pixels of the format, so that preview and files show the same
 * sky.
 */
export class SkyBackdrop {
  #texture: CanvasTexture | undefined
  #isStale = true
  #width = 0
  #height = 0

  constructor(
    readonly renderer: WebGLRenderer,
    readonly scene: Scene,
    readonly params: CapsuleParams,
  ) {}

  /** Sets the size of the sky in pixels. It is painted again before the next picture. */
  setSize(width: number, height: number): void {
    const share = Math.min(1, LARGEST / Math.max(width, height))
    this.#width = Math.max(1, Math.round(width * share))
    this.#height = Math.max(1, Math.round(height * share))
    this.updateSkyGradient()
  }

  /** Has the sky painted again before the next picture. */
  updateSkyGradient(): void {
    this.#isStale = true
  }

  /** Paints the sky if it has changed. Has to be called before the scene is drawn. */
  createSkyGradient(format: AspectPreset): void {
    if (!this.#isStale) return
    this.#isStale = false
    this.dispose()
    const { renderer, scene, params } = this
    renderer.setClearColor(0, params.transparentExport ? 0 : 1)
    if (params.transparentExport) return
    const canvas = Object.assign(document.createElement('canvas'), { width: this.#width, height: this.#height })
    const context = canvas.getContext('2d') as CanvasRenderingContext2D
    context.scale(this.#width / format.width, this.#height / format.height)
    paintSky(context, format.width, format.height, params)
    this.#texture = new CanvasTexture(canvas)
    this.#texture.anisotropy = renderer.capabilities.getMaxAnisotropy()
    scene.background = this.#texture
  }

  dispose(): void {
    this.#texture?.dispose()
    this.#texture = undefined
    this.scene.background = null
  }
}
