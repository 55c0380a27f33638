import {
  type Camera,
  DepthTexture,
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

// A chain of passes in place of the single one. Only the tuning console asks for it.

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
}

export interface ComposerChain {
  readonly composer: EffectComposer
  readonly saoPass: SAOPass | null
  readonly gammaPass: ShaderPass | null
}

export function createComposerChain(
  renderer: WebGLRenderer,
  scene: Scene,
  camera: Camera,
  settings: ComposerSettings,
): ComposerChain {
  const depthTexture = settings.ssaoEnabled ? new DepthTexture(1, 1, UnsignedIntType) : null
  const buffer = new WebGLRenderTarget(1, 1, { depthTexture })
  const composer = new EffectComposer(renderer, buffer)
  const saoPass = settings.ssaoEnabled && settings.ssaoMode === 'sao' ? new SAOPass(scene, camera) : null
  const gammaPass = settings.enabled && settings.useGammaShader ? new ShaderPass(BrightnessGammaShader) : null
  const toScreen = new ShaderPass(CopyShader) // the colours are the screen's already
  for (const pass of [new RenderPass(scene, camera), saoPass, gammaPass, toScreen]) if (pass) composer.addPass(pass)

  const chain = { composer, saoPass, gammaPass }
  tuneComposerChain(chain, settings)
  const { x, y } = renderer.getSize(new Vector2())
  resizeComposerChain(chain, x * settings.resolutionScale, y * settings.resolutionScale, renderer.getPixelRatio())
  return chain
}

/** Takes over what needs no other passes. */
export function tuneComposerChain({ saoPass, gammaPass }: ComposerChain, settings: ComposerSettings): void {
  if (gammaPass) {
    gammaPass.uniforms.brightness.value = settings.brightness
    gammaPass.uniforms.gamma.value = settings.gamma
  }
  if (!saoPass) return
  saoPass.params.saoIntensity = 0.01 * settings.ssaoIntensity
  saoPass.params.saoScale = 10 * settings.ssaoRadius
  saoPass.params.saoBlur = settings.ssaoBlur
}

/** CSS pixels. */
export function resizeComposerChain({ composer }: ComposerChain, width: number, height: number, ratio: number): void {
  composer.setSize(Math.floor(width), Math.floor(height))
  composer.setPixelRatio(ratio)
}

export function disposeComposerChain({ composer }: ComposerChain): void {
  for (const pass of composer.passes) pass.dispose()
  composer.dispose()
}

const BrightnessGammaShader = {
  uniforms: { tDiffuse: { value: null }, brightness: { value: 1.1 }, gamma: { value: 0.95 } },
  vertexShader,
  fragmentShader: brightnessGamma,
}
