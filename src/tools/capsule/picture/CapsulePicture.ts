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
/** Above so many pixels edges get one sample each, or the graphics card's memory would not do. */
const MANY_PIXELS = 2 ** 24
/** Pixels along the longer side, whatever the picture has: so the glow is equally wide in all sizes. */
const BLOOM_SIZE = 1280
/** It is the sum of five, which together weigh three times as much as one. */
const BLOOM_WEIGHT = 3

/**
 * Draws the scene and finishes the picture: outlines, bloom, focus, colours, frame. Nothing is converted on the way: the
 * painted sky arrives in its own colours, and the looks are made for that.
 */
export class CapsulePicture {
  readonly #mine = new Belongings()
  readonly glow = this.#mine.keep(new WindowGlow(3))
  /** The drawn scene, and how far away everything is. */
  readonly edgeRenderTarget = this.#keepTarget(true)
  readonly buildingDepthTarget = this.#keepTarget(true)
  readonly pigeonDepthTarget = this.#keepTarget(true)
  readonly normalRenderTarget = this.#keepTarget(false)
  /** White where something of the foreground is. */
  readonly fgMaskTarget = this.#mine.keep(new WebGLRenderTarget(1, 1))
  readonly composer: EffectComposer

  readonly #normalOverrideMaterial = this.#mine.keep(new MeshNormalMaterial())
  readonly #fgMaskMaterial = this.#mine.keep(new MeshBasicMaterial())
  /** What the passes know of the view. They all look at the same values. */
  readonly #view = {
    tPicture: { value: this.edgeRenderTarget.texture },
    tDepth: { value: this.edgeRenderTarget.depthTexture },
    tBuildingDepth: { value: null as Texture | null },
    tPigeonDepth: { value: null as Texture | null },
    tNormal: { value: this.normalRenderTarget.texture },
    tForegroundMask: { value: this.fgMaskTarget.texture },
    tWindowBloom: { value: this.glow.texture },
    /** Of the format, or of what is drawn if that is coarser. Outlines and blur are measured in it. */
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
  readonly #plain = this.#mine.keep(
    new FullScreenQuad(this.#mine.keep(createScreenMaterial(depth + plainEdges, this.#plainUniforms))),
  )
  readonly #bloomPass = this.#mine.keep(new UnrealBloomPass(new Vector2(1, 1), 1, 0, 0))
  readonly #passes: { readonly pass: ShaderPass; readonly options: PassOptions }[] = []

  constructor(
    readonly renderer: WebGLRenderer,
    readonly scene: Scene,
    readonly camera: PerspectiveCamera,
    readonly params: CapsuleParams,
  ) {
    const buffer = new WebGLRenderTarget(1, 1, { type: HalfFloatType, depthBuffer: false })
    this.composer = this.#mine.keep(new EffectComposer(renderer, buffer))
    this.composer.setPixelRatio(1) // sizes come in pixels already
    this.#addPass(edgePass)
    this.#addPass(ssrPass)
    this.composer.addPass(this.#bloomPass)
    for (const options of finishingPasses) this.#addPass(options)
    this.updatePostprocessing()
  }

  /** The parameters have changed. */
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

  /** In drawn pixels. The finer ones of a large file change nothing about how wide outlines and glows are. */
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

  /** To the canvas, through all passes that are on. */
  draw(): void {
    this.#look()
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
    // Three.js would give a depth that wasn't drawn a size of its own, and keep it.
    this.#view.tBuildingDepth.value = edgeEnabled ? this.buildingDepthTarget.depthTexture : null
    this.#view.tPigeonDepth.value = edgeEnabled && sceneEdgesPigeonsOnly ? this.pigeonDepthTarget.depthTexture : null
    this.#drawScene()
    this.composer.render()
  }

  /** To the canvas, without any pass, but with a light on far edges if `edgeStrength` says so. */
  drawPlain(edgeStrength = 0): void {
    this.#look()
    this.#plainUniforms.edgeStrength.value = edgeStrength
    this.#drawScene()
    this.#plain.render(this.renderer)
  }

  /** Before black, without sky and fog: all that the camera sees or one layer, as it is or in one material. */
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
    this.#mine.dispose()
  }

  #look(): void {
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
    const pass = this.#mine.keep(
      new ShaderPass(this.#mine.keep(createScreenMaterial(options.fragmentShader, uniforms))),
    )
    this.composer.addPass(pass)
    this.#passes.push({ pass, options })
  }

  #keepTarget(hasDepthTexture: boolean): WebGLRenderTarget {
    const depthTexture = hasDepthTexture ? new DepthTexture(1, 1, UnsignedIntType) : null
    return this.#mine.keep(
      new WebGLRenderTarget(1, 1, { minFilter: NearestFilter, magFilter: NearestFilter, depthTexture }),
    )
  }
}
