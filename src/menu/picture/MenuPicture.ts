import {
  DepthTexture,
  HalfFloatType,
  type PerspectiveCamera,
  type Scene,
  ShaderMaterial,
  type Texture,
  UnsignedIntType,
  Vector2,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three'
import { FullScreenQuad } from 'three/addons/postprocessing/Pass.js'
import { Belongings } from '@/core/Belongings'
import { hasStrongGpu } from '@/core/device/DevicePerformance'
import vertexShader from '@/render/fullScreen.vert.glsl?raw'
import type { Cityscape } from '../city/createCityscape'
import type { MenuParams } from '../params'
import blur from './blur.frag.glsl?raw'
import edges from './edges.frag.glsl?raw'

/**
 * Draws the scene and finishes the picture: far edges are brighter, and lit windows glow. It shows linear values as they
 * are, darker than the colours' texts: the palettes are made for that.
 */
export class MenuPicture {
  readonly #mine = new Belongings()
  /** With four samples a pixel, wires and boards have smooth edges. */
  readonly #target = this.#mine.keep(
    new WebGLRenderTarget(1, 1, {
      depthTexture: new DepthTexture(1, 1, UnsignedIntType),
      samples: hasStrongGpu() ? 4 : 0,
    }),
  )
  readonly #glow = this.#mine.keep(new WebGLRenderTarget(1, 1, { type: HalfFloatType }))
  readonly #softGlow = this.#mine.keep(new WebGLRenderTarget(1, 1, { type: HalfFloatType, depthBuffer: false }))
  readonly #size = new Vector2()
  readonly #uniforms = {
    tDiffuse: { value: this.#target.texture },
    tDepth: { value: this.#target.depthTexture },
    tWindowBloom: { value: this.#glow.texture },
    texelSize: { value: new Vector2() },
    cameraNear: { value: 0 },
    cameraFar: { value: 0 },
    windowBloomStrength: { value: 0 },
  }
  readonly #blurUniforms = {
    tDiffuse: { value: null as Texture | null },
    /** From one sample to the next. */
    stride: { value: new Vector2() },
  }
  readonly #finish = this.#createPass(edges, this.#uniforms)
  readonly #blur = this.#createPass(blur, this.#blurUniforms)

  constructor(
    readonly renderer: WebGLRenderer,
    readonly params: MenuParams,
  ) {}

  /** To the renderer's size. */
  fit(): void {
    const { x: width, y: height } = this.renderer.getDrawingBufferSize(this.#size)
    this.#target.setSize(width, height)
    this.#uniforms.texelSize.value.set(1 / width, 1 / height)
    for (const target of [this.#glow, this.#softGlow])
      target.setSize(Math.max(1, Math.floor(width / 2)), Math.max(1, Math.floor(height / 2)))
  }

  draw(scene: Scene, camera: PerspectiveCamera, city: Cityscape): void {
    const { renderer, params } = this
    const uniforms = this.#uniforms
    const glows = params.windowBloomEnabled && params.windowsEnabled
    if (glows) this.#drawGlow(camera, city)
    renderer.setRenderTarget(this.#target)
    renderer.render(scene, camera)
    uniforms.cameraNear.value = camera.near
    uniforms.cameraFar.value = camera.far
    uniforms.windowBloomStrength.value = glows ? params.windowBloomStrength : 0
    renderer.setRenderTarget(null)
    this.#finish.render(renderer)
  }

  dispose(): void {
    this.#mine.dispose()
  }

  /** The lit windows alone. */
  #drawGlow(camera: PerspectiveCamera, city: Cityscape): void {
    const { renderer, params } = this
    city.glowOnly(true)
    renderer.setRenderTarget(this.#glow)
    renderer.render(city.object, camera)
    city.glowOnly(false)
    if (params.windowBloomRadius === 0) return
    const { tDiffuse, stride } = this.#blurUniforms
    const [x, y] = [params.windowBloomRadius / this.#glow.width, params.windowBloomRadius / this.#glow.height]
    for (let round = 0; round < 2; round++) {
      tDiffuse.value = this.#glow.texture
      stride.value.set(x, 0)
      renderer.setRenderTarget(this.#softGlow)
      this.#blur.render(renderer)
      tDiffuse.value = this.#softGlow.texture
      stride.value.set(0, y)
      renderer.setRenderTarget(this.#glow)
      this.#blur.render(renderer)
    }
  }

  #createPass(fragmentShader: string, uniforms: ShaderMaterial['uniforms']): FullScreenQuad {
    const material = new ShaderMaterial({
      uniforms,
      vertexShader,
      fragmentShader,
      precision: 'highp', // depth
      depthTest: false,
      depthWrite: false,
    })
    return this.#mine.keep(new FullScreenQuad(this.#mine.keep(material)))
  }
}
