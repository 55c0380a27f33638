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

/** Frames between two looks for new buildings. */
const REFRESH_INTERVAL = 120
const DARK = new Color(0)

export interface WindowBloomSettings {
  readonly windowBloomEnabled: boolean
  readonly windowBloomRadius: number
  readonly windowBloomIterations: number
  readonly windowBloomScale: number
  readonly windowBloomDepthPhi: number
}

/** The glow around lit windows: they are drawn once more, small and by themselves, and blurred. */
export class WindowBloom {
  /** What may glow stands under it; without it, in the whole scene. */
  cityGrid: { readonly container: Object3D | null } | null = null
  windowBloomMaterials: ShaderMaterial[] = []
  windowBloomFrameCounter = 0

  #targets: ReturnType<typeof createTargets> | null = null
  readonly #size = new Vector2()
  readonly #mine = new Belongings()
  readonly #uniforms = {
    tDiffuse: { value: null as Texture | null },
    tDepth: { value: null as Texture | null },
    direction: { value: new Vector2(1, 0) },
    texelSize: { value: new Vector2(1, 1) },
    radius: { value: 1 },
    depthPhi: { value: 55 },
  }
  readonly #blur = this.#mine.keep(
    new FullScreenQuad(this.#mine.keep(createScreenMaterial(fragmentShader, this.#uniforms))),
  )

  constructor(
    readonly renderer: WebGLRenderer,
    readonly scene: Scene,
    readonly camera: Camera,
    readonly settings: WindowBloomSettings,
  ) {}

  /** Null when nothing glows. */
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

  /** New buildings are found now and then, or at once with `force`. */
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

  /** Targets of the size that the renderer and the settings ask for; null while nothing shall glow. */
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

  /** The next frame that glows makes them again. */
  releaseWindowBloomResources(): void {
    if (!this.#targets) return
    for (const target of Object.values(this.#targets)) target.dispose()
    this.#targets = null
  }

  dispose(): void {
    this.releaseWindowBloomResources()
    this.#mine.dispose()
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

  /** Across, then down, as often as the settings say. The last result is in `second`. */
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
  // Eight bits hold no broken number, which the blur would spread into a black square.
  mask: new WebGLRenderTarget(1, 1, { depthTexture: new DepthTexture(1, 1, UnsignedIntType) }),
  first: new WebGLRenderTarget(1, 1, { type: HalfFloatType, depthBuffer: false }),
  second: new WebGLRenderTarget(1, 1, { type: HalfFloatType, depthBuffer: false }),
})
