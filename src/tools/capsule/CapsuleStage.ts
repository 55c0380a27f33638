import '@/render/versionedLoaders'
import { Fog, LinearSRGBColorSpace, type Object3D, PerspectiveCamera, Scene, Timer, WebGLRenderer } from 'three'
import { Belongings } from '@/core/Belongings'
import type { Scenery } from '@/menu/scenery'
import { discardRenderer } from '@/render/canvas'
import { ELEMENTS } from './elements'
import { Resources } from './elements/Resources'
import type { AspectPreset } from './params/aspectPresets'
import type { CapsuleParams } from './params/capsuleParams'
import { ParamReaders } from './params/ParamReaders'
import { CapsulePicture } from './picture/CapsulePicture'
import { LETTER_LAYER, SILHOUETTE_LAYER } from './picture/layers'
import { PathTracing } from './picture/PathTracing'
import { resizeToPage } from './picture/sizes'
import { SkyBackdrop } from './sky/SkyBackdrop'

/**
 * The scene of a poster, on a canvas that fills its container. A frame is only drawn when something has changed. Has to
 * be freed by `cleanup`.
 */
export class CapsuleStage {
  readonly scene = new Scene()
  readonly camera = new PerspectiveCamera(1, 1, 0.1, 2000)
  readonly renderer: WebGLRenderer
  readonly sky: SkyBackdrop
  readonly picture: CapsulePicture
  readonly pathTracing: PathTracing
  /** The first and the second sign. Empty until they have been made. */
  titleSigns: readonly Object3D[] = []
  /** The posed bird with everything that belongs to it. Empty until its model is loaded. */
  pigeonSilhouette: readonly Object3D[] = []
  /** Refreshes the parts of the scene that read a parameter. Notify it after every change. */
  readonly readers: ParamReaders
  readonly #disposables = new Belongings()
  /** Everything that has to be loaded before the picture is complete. */
  readonly resources = this.#disposables.keep(new Resources())
  readonly #timer = new Timer()
  readonly #elements: readonly Scenery[]
  #frame = 0
  #isStale = true

  /** Throws when the browser has no WebGL. */
  constructor(
    readonly container: HTMLElement,
    readonly params: CapsuleParams,
    /** Format of the finished picture. */
    public format: AspectPreset,
  ) {
    this.renderer = new WebGLRenderer({
      alpha: true,
      depth: false, // the canvas only gets finished pictures
      preserveDrawingBuffer: true,
      powerPreference: 'high-performance',
    })
    this.renderer.outputColorSpace = LinearSRGBColorSpace
    this.#disposables.onDispose(() => discardRenderer(this.renderer))
    container.append(this.renderer.domElement)
    this.camera.layers.enable(SILHOUETTE_LAYER)
    this.camera.layers.enable(LETTER_LAYER)

    this.readers = new ParamReaders(params, this.#redraw)
    this.resources.addEventListener('change', this.#redraw)
    const { renderer, scene, camera, readers } = this
    readers.add((params) => this.#updateCamera(params))
    readers.add((params) => this.#updateFog(params))
    const skyParams = readers.add(() => this.sky.updateSkyGradient())
    this.sky = this.#disposables.keep(new SkyBackdrop(renderer, scene, skyParams))
    const pictureParams = readers.add(() => this.picture.updatePostprocessing())
    this.picture = this.#disposables.keep(new CapsulePicture(renderer, scene, camera, pictureParams))
    this.pathTracing = this.#disposables.keep(
      new PathTracing(renderer, scene, camera, params, () => this.picture.drawPlain()),
    )
    this.#elements = ELEMENTS.map((create) => {
      const element: Scenery = create(
        readers.add(() => element.refresh?.()),
        camera,
        this,
      )
      return this.#disposables.keep(element)
    })
    for (const { object } of this.#elements) scene.add(object)

    this.rebuildScene()
    const { signal } = this.#disposables
    addEventListener('resize', this.onResize, { signal })
    // Images that existed only on the graphics card are lost, such as the sky reflected in metal.
    renderer.domElement.addEventListener('webglcontextrestored', () => this.rebuildScene(), { signal })
    this.#animate()
    this.#disposables.onDispose(() => cancelAnimationFrame(this.#frame))
  }

  /** Refreshes everything after a change of the format or of the whole look. */
  rebuildScene(): void {
    resizeToPage(this, this.container)
    this.readers.notifyAll()
    this.resources.retry()
    this.pathTracing.resetPathtracing()
    if (this.resources.loading.length) void this.resources.whenLoaded().then(() => this.pathTracing.resetPathtracing())
  }

  readonly onResize = (): void => {
    resizeToPage(this, this.container)
    this.#redraw()
    this.pathTracing.resetPathtracing()
  }

  /** Draws the picture to the canvas, in its current size. */
  draw(): void {
    this.sky.createSkyGradient(this.format)
    if (this.pathTracing.isRunning) this.pathTracing.draw()
    else if (this.params.enablePostprocessing) this.picture.draw()
    else this.picture.drawPlain(0.5)
  }

  /**
   * Draws the picture for a file: never path traced, and without postprocessing if that is off or the picture is a
   * logo.
   */
  drawForFile(): void {
    const { transparentExport, enablePostprocessing } = this.params
    this.sky.createSkyGradient(this.format)
    if (transparentExport || !enablePostprocessing) this.picture.drawPlain()
    else this.picture.draw()
  }

  cleanup(): void {
    this.#disposables.dispose()
  }

  /** Has the picture drawn in the next frame. */
  readonly #redraw = (): void => {
    this.#isStale = true
  }

  #updateCamera({ cameraX, cameraY, cameraZ, cameraFov }: CapsuleParams): void {
    const { camera } = this
    camera.position.set(cameraX, cameraY, cameraZ)
    camera.fov = cameraFov
    camera.lookAt(0, 0, 0)
    camera.updateProjectionMatrix()
  }

  #updateFog({ showFog, fogColor, fogNear, fogFar, fogStrength }: CapsuleParams): void {
    const closeness = Math.max(0.01, fogStrength)
    this.scene.fog = showFog ? new Fog(fogColor, fogNear / closeness, fogFar / closeness) : null
  }

  readonly #animate = (): void => {
    this.#frame = requestAnimationFrame(this.#animate)
    this.#timer.update()
    const { pauseAnimations, filmGrainEnabled } = this.params
    if (!pauseAnimations)
      for (const element of this.#elements) element.update?.(this.#timer.getElapsed(), this.#timer.getDelta())
    const isMoving = !pauseAnimations || filmGrainEnabled || this.pathTracing.isRunning
    if (!(this.#isStale || isMoving) || this.renderer.getContext().isContextLost()) return
    this.#isStale = false
    this.draw()
  }
}
