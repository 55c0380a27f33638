import {
  Color,
  DepthTexture,
  HalfFloatType,
  type Material,
  Matrix4,
  MeshBasicMaterial,
  MeshNormalMaterial,
  NearestFilter,
  type PerspectiveCamera,
  type Scene,
  type Texture,
  UnsignedIntType,
  Vector2,
  Vector3,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three'
import { EffectComposer } from 'three/addons/postprocessing/EffectComposer.js'
import { FullScreenQuad } from 'three/addons/postprocessing/Pass.js'
import { ShaderPass } from 'three/addons/postprocessing/ShaderPass.js'
import { UnrealBloomPass } from 'three/addons/postprocessing/UnrealBloomPass.js'
import { Belongings } from '@/core/Belongings'
import { WindowGlow } from '@/menu/picture/WindowGlow'
import { screenColor } from '@/menu/sky/screenColor'
import { createScreenMaterial } from '@/render/screenMaterial'
import type { CapsuleParams } from '../params/capsuleParams'
import { BUILDING_LAYER, FOREGROUND_LAYER, LETTER_LAYER, PIGEON_EDGE_LAYER } from './layers'
import depth from './passes/depth.glsl?raw'
import { edgePass, finishingPasses, type PassOptions, ssrPass } from './passes/passes'
import plainEdges from './passes/plainEdges.frag.glsl?raw'
import type { Size } from './shrinkTo'

const BLACK = new Color(0)
/** Number of pixels above which a picture is drawn without antialiasing, to save memory on the graphics card. */
const MANY_PIXELS = 2 ** 24
/** Longer side of the bloom, pixels. It is the same for all pictures, so that the glow is equally wide in all sizes. */
const BLOOM_SIZE = 1280
/** Divides the strength of the bloom: it is a sum of five glows, which together are three times as strong as one. */
const BLOOM_WEIGHT = 3

/**
 * Draws the scene and finishes the picture: outlines, bloom, focus, colours, frame. Colours are not converted on the
 * way: the painted sky is in screen colours, and the looks are made for that.
 */
export class CapsulePicture {
  readonly #disposables = new Belongings()
  readonly glow = this.#disposables.keep(new WindowGlow(3))
  /** The drawn scene with its depth. */
  readonly edgeRenderTarget = this.#keepTarget(true)
  readonly buildingDepthTarget = this.#keepTarget(true)
  readonly pigeonDepthTarget = this.#keepTarget(true)
  readonly normalRenderTarget = this.#keepTarget(false)
  /** Mask of the foreground: white where one of its objects is. */
  readonly fgMaskTarget = this.#disposables.keep(new WebGLRenderTarget(1, 1))
  readonly composer: EffectComposer

  readonly #normalOverrideMaterial = this.#disposables.keep(new MeshNormalMaterial())
  readonly #fgMaskMaterial = this.#disposables.keep(new MeshBasicMaterial())
  /** Uniforms about the view, which all passes share. */
  readonly #view = {
    tPicture: { value: this.edgeRenderTarget.texture },
    tDepth: { value: this.edgeRenderTarget.depthTexture },
    tBuildingDepth: { value: null as Texture | null },
    tPigeonDepth: { value: null as Texture | null },
    tNormal: { value: this.normalRenderTarget.texture },
    tForegroundMask: { value: this.fgMaskTarget.texture },
    tWindowBloom: { value: this.glow.texture },
    /**
     * Size of a pixel of the format, or of the drawn picture if that is coarser. Outlines and blur are measured in it.
     */
    texelSize: { value: new Vector2() },
    cameraNear: { value: 0 },
    cameraFar: { value: 0 },
    cameraProjMatrix: { value: new Matrix4() },
    inverseProjectionMatrix: { value: new Matrix4() },
    inverseViewMatrix: { value: new Matrix4() },
    cameraWorldPos: { value: new Vector3() },
    time: { value: 0 },
  }
  readonly #clearColor = new Color()
  readonly #plainUniforms = { ...this.#view, edgeStrength: { value: 0 } }
  readonly #plain = this.#disposables.keep(
    new FullScreenQuad(this.#disposables.keep(createScreenMaterial(depth + plainEdges, this.#plainUniforms))),
  )
  readonly #bloomPass = this.#disposables.keep(new UnrealBloomPass(new Vector2(1, 1), 1, 0, 0))
  readonly #passes: { readonly pass: ShaderPass; readonly options: PassOptions }[] = []

  constructor(
    readonly renderer: WebGLRenderer,
    readonly scene: Scene,
    readonly camera: PerspectiveCamera,
    readonly params: CapsuleParams,
  ) {
    const buffer = new WebGLRenderTarget(1, 1, { type: HalfFloatType, depthBuffer: false })
    this.composer = this.#disposables.keep(new EffectComposer(renderer, buffer))
    this.composer.setPixelRatio(1) // sizes come in pixels already
    this.#addPass(edgePass)
    this.#addPass(ssrPass)
    this.composer.addPass(this.#bloomPass)
    for (const options of finishingPasses) this.#addPass(options)
    this.updatePostprocessing()
  }

  /** Applies the parameters to all passes. */
  updatePostprocessing(): void {
    const { params } = this
    for (const { pass, options } of this.#passes) {
      pass.enabled = params[options.isOn]
      for (const key of options.params) {
        const uniform = pass.uniforms[key]
        const value = params[key]
        if (typeof value === 'string') screenColor(uniform.value, value)
        else uniform.value = value
      }
    }
    this.#bloomPass.enabled = params.bloomEnabled
    this.#bloomPass.strength = params.bloomStrength / BLOOM_WEIGHT
    this.#bloomPass.radius = params.bloomRadius
    this.#bloomPass.threshold = params.bloomThreshold
  }

  /** Sets the size in drawn pixels. Outlines and glows keep their width in the picture, also in a large file. */
  setSize(width: number, height: number, format: Size): void {
    this.edgeRenderTarget.samples = width * height > MANY_PIXELS ? 0 : 4
    for (const target of [
      this.edgeRenderTarget,
      this.buildingDepthTarget,
      this.pigeonDepthTarget,
      this.normalRenderTarget,
      this.fgMaskTarget,
      this.composer,
    ])
      target.setSize(width, height)
    const across = Math.min(width, format.width)
    const down = Math.min(height, format.height)
    this.#view.texelSize.value.set(1 / across, 1 / down)
    this.glow.setSize(across, down)
    const share = BLOOM_SIZE / Math.max(across, down)
    this.#bloomPass.setSize(across * share, down * share)
  }

  /** Draws to the canvas, through all enabled passes. */
  draw(): void {
    this.#updateView()
    const { frameEnabled, windowBloomEnabled, windowBloomRadius, edgeEnabled, sceneEdgesPigeonsOnly } = this.params
    if (frameEnabled || windowBloomEnabled)
      this.drawInto(this.fgMaskTarget, { layer: FOREGROUND_LAYER, material: this.#fgMaskMaterial })
    if (windowBloomEnabled)
      this.glow.draw(this.renderer, windowBloomRadius, (target) => this.drawInto(target, { layer: BUILDING_LAYER }))
    if (edgeEnabled) {
      this.drawInto(this.buildingDepthTarget, { layer: BUILDING_LAYER })
      if (sceneEdgesPigeonsOnly) this.drawInto(this.pigeonDepthTarget, { layer: PIGEON_EDGE_LAYER })
      this.drawInto(this.normalRenderTarget, { material: this.#normalOverrideMaterial })
    }
    // A depth texture that wasn't drawn must not be bound: three.js would give it a wrong size, and keep that.
    this.#view.tBuildingDepth.value = edgeEnabled ? this.buildingDepthTarget.depthTexture : null
    this.#view.tPigeonDepth.value = edgeEnabled && sceneEdgesPigeonsOnly ? this.pigeonDepthTarget.depthTexture : null
    this.#drawScene()
    this.composer.render()
  }

  /** Draws to the canvas without any pass. With an `edgeStrength` above 0, edges of distant objects are brighter. */
  drawPlain(edgeStrength = 0): void {
    this.#updateView()
    this.#plainUniforms.edgeStrength.value = edgeStrength
    this.#drawScene()
    this.#plain.render(this.renderer)
  }

  /**
   * Draws the scene into a target, on black, without sky and fog. `layer` limits it to one layer, and `material`
   * replaces the materials of all objects.
   */
  drawInto(target: WebGLRenderTarget, { layer, material }: { layer?: number; material?: Material }): void {
    const { renderer, scene, camera } = this
    const { background, fog } = scene
    const { mask } = camera.layers
    const clearColor = renderer.getClearColor(this.#clearColor)
    const clearAlpha = renderer.getClearAlpha()
    scene.background = scene.fog = null
    scene.overrideMaterial = material ?? null
    if (layer !== undefined) camera.layers.set(layer)
    camera.layers.disable(LETTER_LAYER)
    renderer.setClearColor(BLACK, 1)
    renderer.setRenderTarget(target)
    renderer.render(scene, camera)
    renderer.setRenderTarget(null)
    renderer.setClearColor(clearColor, clearAlpha)
    camera.layers.mask = mask
    scene.overrideMaterial = null
    scene.background = background
    scene.fog = fog
  }

  dispose(): void {
    this.#disposables.dispose()
  }

  #updateView(): void {
    const { camera } = this
    const view = this.#view
    camera.updateMatrixWorld()
    view.cameraNear.value = camera.near
    view.cameraFar.value = camera.far
    view.cameraProjMatrix.value.copy(camera.projectionMatrix)
    view.inverseProjectionMatrix.value.copy(camera.projectionMatrixInverse)
    view.inverseViewMatrix.value.copy(camera.matrixWorld)
    view.cameraWorldPos.value.setFromMatrixPosition(camera.matrixWorld)
    view.time.value = performance.now() / 1000
  }

  #drawScene(): void {
    this.renderer.setRenderTarget(this.edgeRenderTarget)
    this.renderer.render(this.scene, this.camera)
    this.renderer.setRenderTarget(null)
  }

  #addPass(options: PassOptions): void {
    const own = options.params.map((key) => {
      const value = this.params[key]
      return [key, { value: typeof value === 'string' ? new Color() : value }]
    })
    const uniforms = { tDiffuse: { value: null as Texture | null }, ...this.#view, ...Object.fromEntries(own) }
    const pass = this.#disposables.keep(
      new ShaderPass(this.#disposables.keep(createScreenMaterial(options.fragmentShader, uniforms))),
    )
    this.composer.addPass(pass)
    this.#passes.push({ pass, options })
  }

  #keepTarget(hasDepthTexture: boolean): WebGLRenderTarget {
    const depthTexture = hasDepthTexture ? new DepthTexture(1, 1, UnsignedIntType) : null
    return this.#disposables.keep(
      new WebGLRenderTarget(1, 1, { minFilter: NearestFilter, magFilter: NearestFilter, depthTexture }),
    )
  }
}
