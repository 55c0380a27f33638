import {
  type Camera,
  Color,
  DepthTexture,
  HalfFloatType,
  type Object3D,
  type Scene,
  type ShaderMaterial,
  type Texture,
  UnsignedIntType,
  Vector2,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three'
import { FullScreenQuad } from 'three/addons/postprocessing/Pass.js'
import { Belongings } from '@/core/Belongings'
import { WINDOW_BLOOM_LAYER } from '@/core/renderLayers'
import { isMesh, isShaderMaterial } from '@/core/threeKinds'
import { createScreenMaterial } from '../screenMaterial'
import fragmentShader from './windowBloomBlur.frag.glsl?raw'

/** How many frames pass between two searches for new buildings. */
const REFRESH_INTERVAL = 120
const DARK = new Color(0)

export interface WindowBloomSettings {
  readonly windowBloomEnabled: boolean
  readonly windowBloomRadius: number
  readonly windowBloomIterations: number
  readonly windowBloomScale: number
  readonly windowBloomDepthPhi: number
}

/** Creates the glow around lit windows: draws only the windows once more at a low resolution and blurs them. */
export class WindowBloom {
  /** The city that is searched for windows. Without it the whole scene is searched. */
  cityGrid: { readonly container: Object3D | null } | null = null
  windowBloomMaterials: ShaderMaterial[] = []
  windowBloomFrameCounter = 0

  #targets: ReturnType<typeof createTargets> | null = null
  readonly #size = new Vector2()
  readonly #disposables = new Belongings()
  readonly #uniforms = {
    tDiffuse: { value: null as Texture | null },
    tDepth: { value: null as Texture | null },
    direction: { value: new Vector2(1, 0) },
    texelSize: { value: new Vector2(1, 1) },
    radius: { value: 1 },
    depthPhi: { value: 55 },
  }
  readonly #blur = this.#disposables.keep(
    new FullScreenQuad(this.#disposables.keep(createScreenMaterial(fragmentShader, this.#uniforms))),
  )

  constructor(
    readonly renderer: WebGLRenderer,
    readonly scene: Scene,
    readonly camera: Camera,
    readonly settings: WindowBloomSettings,
  ) {}

  /** Draws the glow and returns its texture, or null if nothing glows. */
  renderWindowBloom(): Texture | null {
    const targets = this.ensureWindowBloomResources()
    if (!targets) return null
    this.windowBloomFrameCounter++
    this.tagWindowBloomObjects()
    if (!this.windowBloomMaterials.length) return null

    const { renderer } = this
    const target = renderer.getRenderTarget()
    this.#drawWindows(targets.mask)
    this.#blurWindows(targets)
    renderer.setRenderTarget(target)
    return targets.second.texture
  }

  /**
   * Finds the materials with windows. Once some are known, it searches only every 120 frames, unless `force` is set.
   */
  tagWindowBloomObjects(force = false): void {
    if (!this.settings.windowBloomEnabled) return
    const isFresh = this.windowBloomMaterials.length > 0 && this.windowBloomFrameCounter % REFRESH_INTERVAL !== 0
    if (isFresh && !force) return
    const glowing = new Set<ShaderMaterial>()
    this.getWindowBloomRoot().traverse((mesh) => {
      if (!isMesh(mesh)) return
      for (const material of [mesh.material].flat()) {
        if (!isShaderMaterial(material) || !material.uniforms.bloomMode) continue
        mesh.layers.enable(WINDOW_BLOOM_LAYER)
        glowing.add(material)
      }
    })
    this.windowBloomMaterials = [...glowing]
  }

  getWindowBloomRoot(): Object3D {
    return this.cityGrid?.container ?? this.scene
  }

  /** Returns the render targets in the right size, or null if the glow is disabled. */
  ensureWindowBloomResources() {
    const { renderer, settings } = this
    if (!settings.windowBloomEnabled) return null
    const { x, y } = renderer.getSize(this.#size).multiplyScalar(renderer.getPixelRatio() * settings.windowBloomScale)
    const width = Math.max(1, Math.floor(x))
    const height = Math.max(1, Math.floor(y))
    this.#targets ??= createTargets()
    const { mask, first, second } = this.#targets
    mask.setSize(width, height)
    first.setSize(width, height)
    second.setSize(width, height)
    this.#uniforms.texelSize.value.set(1 / width, 1 / height)
    return this.#targets
  }

  /** Frees the render targets. They are created again when needed. */
  releaseWindowBloomResources(): void {
    if (!this.#targets) return
    for (const target of Object.values(this.#targets)) target.dispose()
    this.#targets = null
  }

  dispose(): void {
    this.releaseWindowBloomResources()
    this.#disposables.dispose()
  }

  #drawWindows(mask: WebGLRenderTarget): void {
    const { renderer, scene, camera, windowBloomMaterials } = this
    const { background } = scene
    const layers = camera.layers.mask
    scene.background = DARK
    camera.layers.set(WINDOW_BLOOM_LAYER)
    for (const { uniforms } of windowBloomMaterials) uniforms.bloomMode.value = true
    renderer.setRenderTarget(mask)
    renderer.render(scene, camera)
    for (const { uniforms } of windowBloomMaterials) uniforms.bloomMode.value = false
    camera.layers.mask = layers
    scene.background = background
  }

  /** Blurs the windows horizontally, then vertically, as often as the settings say. The result is in `second`. */
  #blurWindows({ mask, first, second }: ReturnType<typeof createTargets>): void {
    const { renderer, settings } = this
    const { tDiffuse, tDepth, direction, radius, depthPhi } = this.#uniforms
    tDepth.value = mask.depthTexture
    radius.value = settings.windowBloomRadius
    depthPhi.value = settings.windowBloomDepthPhi
    tDiffuse.value = mask.texture
    for (let i = 0; i < settings.windowBloomIterations; i++) {
      direction.value.set(1, 0)
      renderer.setRenderTarget(first)
      this.#blur.render(renderer)
      tDiffuse.value = first.texture
      direction.value.set(0, 1)
      renderer.setRenderTarget(second)
      this.#blur.render(renderer)
      tDiffuse.value = second.texture
    }
  }
}

const createTargets = () => ({
  // Eight bits per channel can't hold NaN, which the blur would spread into black squares.
  mask: new WebGLRenderTarget(1, 1, { depthTexture: new DepthTexture(1, 1, UnsignedIntType) }),
  first: new WebGLRenderTarget(1, 1, { type: HalfFloatType, depthBuffer: false }),
  second: new WebGLRenderTarget(1, 1, { type: HalfFloatType, depthBuffer: false }),
})
