import { type PerspectiveCamera, Vector2, type WebGLRenderer } from 'three'
import { Belongings } from '@/core/Belongings'
import { getMaxPixelRatio } from '@/core/device/graphicsQuality'

/**
 * Delays in ms after which the window's size is read again when the device was turned: browsers report the new size
 * late.
 */
const ORIENTATION_RETRIES_MS = [50, 150, 300, 600]

/** Post-processing that has to be resized together with the renderer. */
export interface SizedPicture {
  /** `width` and `height` are CSS pixels. */
  setSize(width: number, height: number, pixelRatio: number): void
}

/** Keeps camera, renderer and post-processing in step with the browser's window. */
export class WindowManager {
  postProcessingManager: SizedPicture | null = null
  readonly #listening = new Belongings()
  readonly #size = new Vector2()
  #retries: ReturnType<typeof setTimeout>[] = []

  constructor(
    readonly camera: PerspectiveCamera,
    readonly renderer: WebGLRenderer,
  ) {
    this.startListening()
  }

  setPostProcessingManager(manager: SizedPicture): void {
    this.postProcessingManager = manager
  }

  startListening(): void {
    this.stopListening()
    const { signal } = this.#listening
    window.addEventListener('resize', () => this.onWindowResize(), { signal })
    window.addEventListener('orientationchange', () => this.scheduleOrientationResize(), { signal })
    this.#listening.onDispose(() => this.clearOrientationTimers())
  }

  stopListening(): void {
    this.#listening.dispose()
  }

  /**
   * Adapts camera and renderer to the window. It compares with the renderer's actual size, because other code resizes
   * the renderer too.
   */
  onWindowResize(): void {
    const { camera, renderer } = this
    const { innerWidth: width, innerHeight: height } = window
    const pixelRatio = Math.min(devicePixelRatio || 1, getMaxPixelRatio())
    const { x, y } = renderer.getSize(this.#size)
    const aspect = width / height
    if (x === width && y === height && renderer.getPixelRatio() === pixelRatio && camera.aspect === aspect) return
    camera.aspect = aspect
    camera.updateProjectionMatrix()
    renderer.setPixelRatio(pixelRatio)
    renderer.setSize(width, height, false) // CSS stretches the canvas
    this.postProcessingManager?.setSize(width, height, pixelRatio)
  }

  scheduleOrientationResize(): void {
    this.clearOrientationTimers()
    this.onWindowResize()
    this.#retries = ORIENTATION_RETRIES_MS.map((ms) => setTimeout(() => this.onWindowResize(), ms))
  }

  clearOrientationTimers(): void {
    for (const retry of this.#retries) clearTimeout(retry)
    this.#retries = []
  }

  dispose(): void {
    this.stopListening()
  }
}
