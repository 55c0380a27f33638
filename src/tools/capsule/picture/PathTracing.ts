import {
  DoubleSide,
  type Material,
  type Mesh,
  MeshStandardMaterial,
  NormalBlending,
  type PerspectiveCamera,
  Scene,
  type WebGLRenderer,
} from 'three'
import type { WebGLPathTracer } from 'three-gpu-pathtracer'
import { isMesh, isShaderMaterial } from '@/core/threeKinds'
import type { CapsuleParams } from '../params/capsuleParams'

/**
 * Draws the picture by path tracing, which is slow and improves with every frame. The library is loaded on first use.
 */
export class PathTracing {
  /** Number of samples in the current picture. */
  pathtracingSamples = 0
  pathTracer: WebGLPathTracer | undefined
  #loading: Promise<WebGLPathTracer> | undefined
  readonly #backdrop = new Scene()

  constructor(
    readonly renderer: WebGLRenderer,
    readonly scene: Scene,
    readonly camera: PerspectiveCamera,
    readonly params: CapsuleParams,
    /** Draws the picture until the first sample is finished. */
    readonly drawMeanwhile: () => void,
  ) {}

  get isRunning(): boolean {
    return this.params.pathtracingEnabled && this.pathTracer !== undefined
  }

  /** Starts path tracing. When that fails, `params.pathtracingEnabled` is switched off. */
  async enablePathtracing(): Promise<void> {
    try {
      this.#loading ??= this.#load()
      const pathTracer = await this.#loading
      this.#setScene(pathTracer)
      this.pathTracer = pathTracer
      this.params.pauseAnimations = true
    } catch (error) {
      console.error('Failed to enable pathtracing:', error)
      if (!this.pathTracer) this.#loading = undefined
      this.params.pathtracingEnabled = false
    }
  }

  disablePathtracing(): void {
    this.pathtracingSamples = 0
  }

  /** Starts the picture again, after the scene has changed. */
  resetPathtracing(): void {
    if (this.isRunning) this.#setScene(this.pathTracer as WebGLPathTracer)
  }

  /** Adds one sample, and draws the picture to the canvas. */
  draw(): void {
    const pathTracer = this.pathTracer as WebGLPathTracer
    this.camera.updateMatrixWorld()
    pathTracer.renderSample()
    this.pathtracingSamples = pathTracer.samples
  }

  dispose(): void {
    this.pathTracer?.dispose()
    this.pathTracer = undefined
  }

  async #load(): Promise<WebGLPathTracer> {
    const { WebGLPathTracer } = await import('three-gpu-pathtracer')
    const pathTracer = new WebGLPathTracer(this.renderer)
    pathTracer.minSamples = 1
    pathTracer.tiles.set(1, 1) // each frame is a whole sample
    pathTracer.fadeDuration = 0
    pathTracer.rasterizeSceneCallback = this.drawMeanwhile
    pathTracer.renderToCanvasCallback = (_target, renderer, quad) => {
      this.#backdrop.background = this.scene.background
      renderer.render(this.#backdrop, this.camera)
      quad.material.blending = NormalBlending
      renderer.autoClear = false
      quad.render(renderer)
      renderer.autoClear = true
    }
    return pathTracer
  }

  /**
   * Gives the scene to the path tracer, without the sky: that is only a picture in the background, but the path tracer
   * would wrap it around the scene and light it from there.
   */
  #setScene(pathTracer: WebGLPathTracer): void {
    const { scene, camera } = this
    const { background } = scene
    const restoreMaterials = usePlainMaterials(scene)
    scene.background = null
    try {
      pathTracer.setScene(scene, camera)
    } finally {
      scene.background = background
      restoreMaterials()
    }
    this.pathtracingSamples = 0
  }
}

/**
 * Replaces shader materials, which a path tracer can't read, by plain black, and hides transparent objects. The
 * returned function restores them.
 */
function usePlainMaterials(scene: Scene): () => void {
  const plain = new MeshStandardMaterial({ color: 'black', side: DoubleSide })
  const replaced = new Map<Mesh, Mesh['material']>()
  scene.traverseVisible((object) => {
    if (isMesh(object) && isShaderMaterial(object.material)) replaced.set(object, object.material)
  })
  for (const [mesh, material] of replaced) {
    mesh.material = plain
    mesh.visible = !(material as Material).transparent
  }
  return () => {
    for (const [mesh, material] of replaced) Object.assign(mesh, { material, visible: true })
  }
}
