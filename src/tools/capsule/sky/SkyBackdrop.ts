import { CanvasTexture, type Scene, type WebGLRenderer } from 'three'
import type { AspectPreset } from '../params/aspectPresets'
import type { CapsuleParams } from '../params/capsuleParams'
import { paintSky } from './paintSky'

/** No canvas is larger, whatever the picture's size: the sky is soft. */
const LARGEST = 8192

/** The painted sky behind the scene. It is composed in the pixels of the format, so preview and files show the same one. */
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

  /** In painted pixels. It is painted anew, once, before the next picture. */
  setSize(width: number, height: number): void {
    const share = Math.min(1, LARGEST / Math.max(width, height))
    this.#width = Math.max(1, Math.round(width * share))
    this.#height = Math.max(1, Math.round(height * share))
    this.updateSkyGradient()
  }

  /** The parameters have changed. */
  updateSkyGradient(): void {
    this.#isStale = true
  }

  /** Before the scene is drawn. */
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
