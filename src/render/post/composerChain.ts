import {
  DepthTexture,
  type Mesh,
  type Object3D,
  type PerspectiveCamera,
  type Scene,
  UnsignedIntType,
  Vector2,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three'
import { EffectComposer } from 'three/addons/postprocessing/EffectComposer.js'
import { RenderPass } from 'three/addons/postprocessing/RenderPass.js'
import { SAOPass } from 'three/addons/postprocessing/SAOPass.js'
import { ShaderPass } from 'three/addons/postprocessing/ShaderPass.js'
import { CopyShader } from 'three/addons/shaders/CopyShader.js'
import vertexShader from '../fullScreen.vert.glsl?raw'
import brightnessGamma from './brightnessGamma.frag.glsl?raw'
import { SSAOPass } from './ssao/SSAOPass'
import windowBloomComposite from './windowBloomComposite.frag.glsl?raw'
import windowGlow from './windowGlow.glsl?raw'

// A chain of passes that replaces the single pass. Only the tuning console uses it.

/** Reach of the occlusion in metres when `ssaoRadius` is 1. */
const SAO_REACH = 40

export interface ComposerSettings {
  enabled: boolean
  useGammaShader: boolean
  resolutionScale: number
  brightness: number
  gamma: number
  ssaoEnabled: boolean
  ssaoMode: string
  ssaoRadius: number
  ssaoIntensity: number
  ssaoBlur: boolean
  ssaoHalfRes: boolean
  ssaoEdgeIntensity: number
  windowBloomEnabled: boolean
}

export interface ComposerChain {
  readonly composer: EffectComposer
  readonly saoPass: SAOPass | null
  readonly ssaoPass: SSAOPass | null
  readonly bloomPass: ShaderPass | null
  readonly gammaPass: ShaderPass | null
}

export function createComposerChain(
  renderer: WebGLRenderer,
  scene: Scene,
  camera: PerspectiveCamera,
  settings: ComposerSettings,
): ComposerChain {
  const depthTexture = settings.ssaoEnabled ? new DepthTexture(1, 1, UnsignedIntType) : null
  const buffer = new WebGLRenderTarget(1, 1, { depthTexture })
  const composer = new EffectComposer(renderer, buffer)
  const isSao = settings.ssaoMode === 'sao'
  const saoPass = settings.ssaoEnabled && isSao ? new CreasePass(scene, camera) : null
  const ssaoPass = settings.ssaoEnabled && !isSao ? new SSAOPass(scene, camera) : null
  if (ssaoPass) ssaoPass.halfResolution = settings.ssaoHalfRes
  ssaoPass?.setMode(settings.ssaoMode)
  const bloomPass = settings.windowBloomEnabled ? new ShaderPass(WindowBloomCompositeShader) : null
  const gammaPass = settings.enabled && settings.useGammaShader ? new ShaderPass(BrightnessGammaShader) : null
  const toScreen = new ShaderPass(CopyShader) // no conversion: the colours are already screen colours
  for (const pass of [new RenderPass(scene, camera), saoPass, ssaoPass, bloomPass, gammaPass, toScreen]) {
    if (pass) composer.addPass(pass)
  }

  const chain = { composer, saoPass, ssaoPass, bloomPass, gammaPass }
  tuneComposerChain(chain, settings)
  const { x, y } = renderer.getSize(new Vector2())
  resizeComposerChain(chain, x * settings.resolutionScale, y * settings.resolutionScale, renderer.getPixelRatio())
  return chain
}

/** Applies those settings that can change without creating the chain again. */
export function tuneComposerChain(chain: ComposerChain, settings: ComposerSettings): void {
  const { saoPass, ssaoPass, gammaPass } = chain
  if (gammaPass) {
    gammaPass.uniforms.brightness.value = settings.brightness
    gammaPass.uniforms.gamma.value = settings.gamma
  }
  if (ssaoPass) {
    ssaoPass.radius = settings.ssaoRadius
    ssaoPass.intensity = settings.ssaoIntensity
    ssaoPass.blurEnabled = settings.ssaoBlur
    ssaoPass.edgeIntensity = settings.ssaoEdgeIntensity
    ssaoPass.updateUniforms()
  }
  if (!saoPass) return
  // Surfaces within `reach` metres shade each other. The pass expects the reach as a share of the camera's range. Its
  // raw result is noisy, so it is always blurred.
  const reach = SAO_REACH * Math.max(settings.ssaoRadius, 0.01)
  saoPass.params.saoScale = (saoPass.camera as PerspectiveCamera).far / reach
  saoPass.params.saoIntensity = settings.ssaoIntensity / reach
  saoPass.params.saoBlurDepthCutoff = 0.002
}

/** Resizes all passes. `width` and `height` are CSS pixels, `ratio` is the number of device pixels per CSS pixel. */
export function resizeComposerChain({ composer }: ComposerChain, width: number, height: number, ratio: number): void {
  composer.setSize(Math.floor(width), Math.floor(height))
  composer.setPixelRatio(ratio)
}

export function disposeComposerChain({ composer }: ComposerChain): void {
  for (const pass of composer.passes) pass.dispose()
  composer.dispose()
}

/** Hides objects without normals, such as dust and trails, during the pass. They would turn black. */
class CreasePass extends SAOPass {
  override render(...frame: Parameters<SAOPass['render']>): void {
    const left: Object3D[] = []
    this.scene.traverseVisible((object) => {
      const { geometry } = object as Partial<Mesh>
      if (geometry && !geometry.hasAttribute('normal')) left.push(object)
    })
    for (const object of left) object.visible = false
    super.render(...frame)
    for (const object of left) object.visible = true
  }
}

const BrightnessGammaShader = {
  uniforms: { tDiffuse: { value: null }, brightness: { value: 1.1 }, gamma: { value: 0.95 } },
  vertexShader,
  fragmentShader: brightnessGamma,
}

const WindowBloomCompositeShader = {
  uniforms: { tDiffuse: { value: null }, tWindowBloom: { value: null }, windowBloomStrength: { value: 0 } },
  vertexShader,
  fragmentShader: windowGlow + windowBloomComposite,
}
