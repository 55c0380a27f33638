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

/** Follows the light from mirror to wall: slow, and finer with each frame. Its code is loaded when somebody wants it. */
export class PathTracing {
  /** In the picture so far. */
  pathtracingSamples = 0
  pathTracer: WebGLPathTracer | undefined
  #loading: Promise<WebGLPathTracer> | undefined
  readonly #backdrop = new Scene()

  constructor(
    readonly renderer: WebGLRenderer,
    readonly scene: Scene,
    readonly camera: PerspectiveCamera,
    readonly params: CapsuleParams,
    /** Draws until the first sample is there. */
    readonly drawMeanwhile: () => void,
  ) {}

  get isRunning(): boolean {
    return this.params.pathtracingEnabled && this.pathTracer !== undefined
  }

  /** `params.pathtracingEnabled` is on now, and goes off again when it fails. */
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

  /** Something has changed: the picture begins anew. */
  resetPathtracing(): void {
    if (this.isRunning) this.#setScene(this.pathTracer as WebGLPathTracer)
  }

  /** One more sample, onto the canvas. */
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

  /** The sky is a picture behind the scene, and no light comes from it: a path tracer would wrap it around everything. */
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

/** A path tracer can't read our shaders: birds are plainly black to it, and what one sees through isn't there. */
function usePlainMaterials(scene: Scene): () => void {
  const plain = new MeshStandardMaterial({ color: 'black', side: DoubleSide })
  const dressed = new Map<Mesh, Mesh['material']>()
  scene.traverseVisible((object) => {
    if (isMesh(object) && isShaderMaterial(object.material)) dressed.set(object, object.material)
  })
  for (const [mesh, material] of dressed) {
    mesh.material = plain
    mesh.visible = !(material as Material).transparent
  }
  return () => {
    for (const [mesh, material] of dressed) Object.assign(mesh, { material, visible: true })
  }
}
