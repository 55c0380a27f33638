import { HalfFloatType, ShaderMaterial, type Texture, Vector2, type WebGLRenderer, WebGLRenderTarget } from 'three'
import { FullScreenQuad } from 'three/addons/postprocessing/Pass.js'
import { Belongings } from '@/core/Belongings'
import blur from '@/menu/picture/blur.frag.glsl?raw'
import vertexShader from '@/render/fullScreen.vert.glsl?raw'

/** Who has windows. */
interface City {
  /** While it is on, the city shows its lit windows and nothing else. */
  glowOnly(isOn: boolean): void
}

const ROUNDS = 3

/** The glow around lit windows: half as large as the picture, and blurred. */
export class WindowGlow {
  /** Without one nothing glows. */
  city: City | null = null
  readonly #mine = new Belongings()
  readonly #first = this.#mine.keep(new WebGLRenderTarget(1, 1, { type: HalfFloatType }))
  readonly #second = this.#mine.keep(new WebGLRenderTarget(1, 1, { type: HalfFloatType, depthBuffer: false }))
  readonly texture = this.#first.texture
  readonly #uniforms = {
    tDiffuse: { value: null as Texture | null },
    /** From one sample to the next. */
    stride: { value: new Vector2() },
  }
  readonly #blur = this.#mine.keep(
    new FullScreenQuad(
      this.#mine.keep(
        new ShaderMaterial({
          uniforms: this.#uniforms,
          vertexShader,
          fragmentShader: blur,
          depthTest: false,
          depthWrite: false,
        }),
      ),
    ),
  )

  /** The picture's, in drawn pixels. */
  setSize(width: number, height: number): void {
    for (const target of [this.#first, this.#second])
      target.setSize(Math.max(1, Math.floor(width / 2)), Math.max(1, Math.floor(height / 2)))
  }

  /** `radius`: texels of its own from one sample of the blur to the next. */
  draw(renderer: WebGLRenderer, radius: number, drawCity: (target: WebGLRenderTarget) => void): void {
    if (!this.city) return
    this.city.glowOnly(true)
    drawCity(this.#first)
    this.city.glowOnly(false)
    const { tDiffuse, stride } = this.#uniforms
    const { width, height } = this.#first
    for (let round = 0; round < ROUNDS; round++) {
      tDiffuse.value = this.#first.texture
      stride.value.set(radius / width, 0)
      renderer.setRenderTarget(this.#second)
      this.#blur.render(renderer)
      tDiffuse.value = this.#second.texture
      stride.value.set(0, radius / height)
      renderer.setRenderTarget(this.#first)
      this.#blur.render(renderer)
    }
    renderer.setRenderTarget(null)
  }

  dispose(): void {
    this.#mine.dispose()
  }
}
