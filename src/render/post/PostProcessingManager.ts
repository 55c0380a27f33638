import { MathUtils, type PerspectiveCamera, type Scene, type Texture, Vector3, type WebGLRenderer } from 'three'
import { cityManager } from '@/core/CityManager'
import type { Rgb } from '@/core/cities/values'
import { worldEdgeUniforms } from '../city/surface'
import {
  type ComposerChain,
  createComposerChain,
  disposeComposerChain,
  resizeComposerChain,
  tuneComposerChain,
} from './composerChain'
import { DirectEdgePass } from './DirectEdgePass'
import { sampleCount } from './ssao/SSAOPass'
import { followSun, PerchHaze, startSunGlow } from './sunAndHaze'
import { WindowBloom } from './WindowBloom'

/** Draws the names of city areas over the finished picture. Names behind buildings fade. */
export interface AreaLabelOverlay {
  /** `depth`: the depth of the picture, null if unknown. */
  render(depth: Texture | null): void
}

/**
 * Draws each frame: the scene is rendered once, then one full-screen pass finishes the picture. Without `ssaoEnabled`
 * the scene is drawn directly to the screen. Modes whose names don't begin with "direct-" use a chain of passes, for
 * tuning.
 */
export class PostProcessingManager {
  enabled = false
  useGammaShader = false
  resolutionScale = 1
  brightness = 1.1
  gamma = 0.95
  ssaoEnabled = true
  ssaoRadius = 0.5
  ssaoIntensity = 1
  ssaoBlur = false
  ssaoHalfRes = false
  /**
   * "direct-edge" darkens outlines, "direct-edge-bright" brightens them. A suffix "-1", "-2" or "-8" sets the number of
   * depth samples, which is 4 by default.
   */
  ssaoMode = 'direct-edge-bright-4'
  ssaoEdgeIntensity = 0.5
  windowBloomEnabled = false
  windowBloomStrength = 2.9
  windowBloomRadius = 1 // texels
  windowBloomIterations = 2
  windowBloomScale = 0.4
  windowBloomDepthPhi = 55
  directPseudoNormalStrength = 0.45
  filmGrainIntensity = 0.04
  comfortVignetteStrength = 0

  areaLabels: AreaLabelOverlay | null = null

  readonly #direct: DirectEdgePass
  readonly #windowBloom: WindowBloom
  readonly #sunDirection = new Vector3(0.4, 0.7, 0.3).normalize()
  #sunWarmth: Rgb = { r: 1, g: 0.92, b: 0.75 }
  readonly #sunGlow = startSunGlow()
  readonly #perchHaze = new PerchHaze()
  #chain: ComposerChain | null = null

  constructor(
    readonly renderer: WebGLRenderer,
    readonly scene: Scene,
    readonly camera: PerspectiveCamera,
  ) {
    this.#direct = new DirectEdgePass(renderer, camera, this.getDirectScale())
    this.#windowBloom = new WindowBloom(renderer, scene, camera, this)
  }

  /** Applies the settings of the current city. */
  applyCityVisuals(): void {
    const look = cityManager.getPostProcessingConfig()
    Object.assign(this.#direct.uniforms, worldEdgeUniforms())
    this.ssaoEdgeIntensity = look.edgeStrength
    this.directPseudoNormalStrength = look.pseudoNormalStrength
    this.filmGrainIntensity = look.filmGrainIntensity
    this.brightness = look.brightness
    this.gamma = look.gamma
    this.windowBloomStrength = look.windowBloomStrength
    this.#sunDirection.copy(look.sunDirection).normalize()
    this.#sunWarmth = look.sunRaysWarmth
    this.#tuneChain()
  }

  /** Sets the city whose windows may glow. */
  setCityGrid(cityGrid: WindowBloom['cityGrid']): void {
    this.#windowBloom.cityGrid = cityGrid
    this.#windowBloom.tagWindowBloomObjects(true)
  }

  isDirectEdgeMode(): boolean {
    return this.ssaoMode.startsWith('direct-')
  }

  /** Resolution of the picture as a share of the screen's, at least 0.25. */
  getDirectScale(): number {
    return Math.max(0.25, this.resolutionScale * (this.ssaoHalfRes ? 0.5 : 1))
  }

  // Drawing a frame

  /** Compiles the shaders of the scene. All render modes use the same ones. */
  async compile(): Promise<void> {
    const { renderer, scene, camera } = this
    renderer.setRenderTarget(this.#direct.target)
    const ready = renderer.compileAsync(scene, camera)
    renderer.setRenderTarget(null)
    await ready
  }

  render(): void {
    const depth = this.#renderScene()
    this.areaLabels?.render(depth)
  }

  /** Draws the world on the main canvas, and only the player's bird on the canvas of `introRenderer`. */
  renderWithLayers(worldLayer: number, playerLayer: number, introRenderer: WebGLRenderer): void {
    const { scene, camera } = this
    const { background } = scene
    camera.layers.set(worldLayer)
    camera.layers.enable(playerLayer)
    const depth = this.#renderScene()
    if (this.#isDirect) this.areaLabels?.render(depth)
    camera.layers.set(playerLayer)
    scene.background = null
    introRenderer.setClearColor('white', 1)
    introRenderer.render(scene, camera)
    scene.background = background
    camera.layers.set(worldLayer)
  }

  get #isDirect(): boolean {
    return this.ssaoEnabled && this.isDirectEdgeMode()
  }

  /** Draws the scene to the screen. Returns the depth of the picture, or null if it isn't kept. */
  #renderScene(): Texture | null {
    if (this.#isDirect) return this.#renderDirect()
    if (this.#chain) return this.#renderChain(this.#chain)
    this.renderer.render(this.scene, this.camera)
    return null
  }

  #renderChain({ composer, bloomPass }: ComposerChain): Texture | null {
    if (bloomPass) {
      const { tWindowBloom, windowBloomStrength } = bloomPass.uniforms
      tWindowBloom.value = this.#windowBloom.renderWindowBloom()
      windowBloomStrength.value = tWindowBloom.value ? this.windowBloomStrength : 0
    }
    const { depthTexture } = composer.readBuffer // the scene is drawn into this buffer; later passes swap the buffers
    composer.render()
    return depthTexture
  }

  #renderDirect(): Texture | null {
    const { renderer, scene, camera } = this
    const { target, uniforms } = this.#direct
    const bloom = this.#windowBloom.renderWindowBloom()
    renderer.setRenderTarget(target)
    renderer.render(scene, camera)

    const time = performance.now() / 1000
    uniforms.time.value = time
    uniforms.tWindowBloom.value = bloom
    uniforms.windowBloomStrength.value = bloom ? this.windowBloomStrength : 0
    uniforms.intensity.value = this.ssaoIntensity
    uniforms.edgeStrength.value = this.ssaoEdgeIntensity
    uniforms.pseudoNormalStrength.value = this.directPseudoNormalStrength
    uniforms.edgeMode.value = this.ssaoMode.includes('bright') ? 1 : 0
    uniforms.sampleCount.value = sampleCount(this.ssaoMode)
    uniforms.fogDensity.value = scene.fog && 'density' in scene.fog ? scene.fog.density : 0
    uniforms.filmGrainIntensity.value = this.filmGrainIntensity
    uniforms.comfortVignette.value = this.comfortVignetteStrength
    uniforms.perchHaze.value = this.#perchHaze.update(time)
    this.#shineSun(time)
    this.#direct.render()
    return target.depthTexture
  }

  #shineSun(time: number): void {
    const { sunScreenUV, raysColorScale } = this.#direct.uniforms
    followSun(this.#sunGlow, this.#sunDirection, this.camera, time)
    sunScreenUV.value.copy(this.#sunGlow.at)
    const { r, g, b } = this.#sunWarmth
    const strength = 0.45 * (0.6 + 0.4 * Math.sin(0.05 * time)) * (1 - this.#sunGlow.behind)
    raysColorScale.value.set(r, g, b).multiplyScalar(strength)
  }

  // Effects during the game

  /** Blurs what is near the camera while the bird sits on a roof. */
  setPerch(on: boolean): void {
    this.#perchHaze.target = on ? 1 : 0
  }

  /**
   * Distorts the picture along a ring, for the coo. `x` and `y` are the centre, 0 to 1 from the bottom left; `radius`
   * and `width` are shares of the screen's height; `time` is the number of seconds since the coo began.
   */
  setShockwave(x: number, y: number, radius: number, strength: number, width: number, time: number): void {
    const { uniforms } = this.#direct
    uniforms.shockwaveCenter.value.set(x, y)
    uniforms.shockwaveRadius.value = radius
    uniforms.shockwaveStrength.value = strength
    uniforms.shockwaveWidth.value = width
    uniforms.shockwaveTime.value = time
  }

  clearShockwave(): void {
    this.#direct.uniforms.shockwaveStrength.value = 0
  }

  /** Call it after the renderer was resized. `width` and `height` are CSS pixels. */
  setSize(width: number, height: number, pixelRatio = 1): void {
    const scale = this.resolutionScale
    if (this.#chain) resizeComposerChain(this.#chain, width * scale, height * scale, pixelRatio)
    this.#direct.resize(this.getDirectScale())
  }

  releaseWindowBloomResources(): void {
    this.#windowBloom.releaseWindowBloomResources()
  }

  dispose(): void {
    if (this.#chain) disposeComposerChain(this.#chain)
    this.#chain = null
    this.#direct.dispose()
    this.#windowBloom.dispose()
  }

  // Settings of the player and the tuning console

  setEnabled(on: boolean): void {
    this.enabled = on
    this.#rebuildChain()
  }

  setUseGammaShader(on: boolean): void {
    this.useGammaShader = on
    this.#rebuildChain()
  }

  setSSAOEnabled(on: boolean): void {
    this.ssaoEnabled = on
    this.#rebuildChain()
  }

  setSSAOMode(mode: string): void {
    const ssaoPass = this.#chain?.ssaoPass
    this.ssaoMode = mode
    if (ssaoPass && mode !== 'sao' && !this.isDirectEdgeMode()) ssaoPass.setMode(mode)
    else this.#rebuildChain()
  }

  setResolutionScale(scale: number): void {
    this.resolutionScale = scale
    this.#rebuildChain()
    this.#direct.resize(this.getDirectScale())
  }

  setSSAOHalfRes(half: boolean): void {
    this.ssaoHalfRes = half
    if (this.#chain?.ssaoPass) this.#rebuildChain()
    this.#direct.resize(this.getDirectScale())
  }

  setBrightness(brightness: number): void {
    this.brightness = brightness
    this.#tuneChain()
  }

  setGamma(gamma: number): void {
    this.gamma = gamma
    this.#tuneChain()
  }

  setSSAORadius(radius: number): void {
    this.ssaoRadius = radius
    this.#tuneChain()
  }

  setSSAOIntensity(intensity: number): void {
    this.ssaoIntensity = intensity
    this.#tuneChain()
  }

  setSSAOBlur(on: boolean): void {
    this.ssaoBlur = on
    this.#tuneChain()
  }

  setSSAOEdgeIntensity(strength: number): void {
    this.ssaoEdgeIntensity = strength
    this.#tuneChain()
  }

  /** Darkens the edges of the picture against motion sickness. 0 switches it off. */
  setComfortVignette(strength: number): void {
    this.comfortVignetteStrength = Math.max(0, strength)
  }

  setWindowBloomEnabled(on: boolean): void {
    if (on === this.windowBloomEnabled) return
    this.windowBloomEnabled = on
    this.#windowBloom.tagWindowBloomObjects(true)
    this.#rebuildChain()
  }

  setWindowBloomStrength(strength: number): void {
    this.windowBloomStrength = strength
  }

  setWindowBloomRadius(texels: number): void {
    this.windowBloomRadius = texels
  }

  setWindowBloomIterations(count: number): void {
    this.windowBloomIterations = Math.max(1, Math.round(count))
  }

  setWindowBloomScale(scale: number): void {
    this.windowBloomScale = MathUtils.clamp(scale, 0.2, 1)
  }

  setWindowBloomDepthPhi(phi: number): void {
    this.windowBloomDepthPhi = Math.max(1, phi)
  }

  #rebuildChain(): void {
    if (this.#chain) disposeComposerChain(this.#chain)
    const isNeeded = !this.#isDirect && (this.enabled || this.ssaoEnabled)
    this.#chain = isNeeded ? createComposerChain(this.renderer, this.scene, this.camera, this) : null
  }

  #tuneChain(): void {
    if (this.#chain) tuneComposerChain(this.#chain, this)
  }
}
