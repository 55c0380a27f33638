import { HalfFloatType, type Texture, Vector2, type WebGLRenderer, WebGLRenderTarget } from 'three'
import { FullScreenQuad } from 'three/addons/postprocessing/Pass.js'
import { Belongings } from '@/core/Belongings'
import { createScreenMaterial } from '@/render/screenMaterial'
import blur from './blur.frag.glsl?raw'

/** A city with lit windows. */
interface City {
  /** Switches to a picture of nothing but the light of lit windows, or back. */
  glowOnly(isOn: boolean): void
}

/** The glow around lit windows: half as large as the picture, and blurred. */
export class WindowGlow {
  /** The city whose windows glow. Null: there is no glow. */
  city: City | null = null
  readonly #disposables = new Belongings()
  readonly #first = this.#disposables.keep(new WebGLRenderTarget(1, 1, { type: HalfFloatType }))
  readonly #second = this.#disposables.keep(new WebGLRenderTarget(1, 1, { type: HalfFloatType, depthBuffer: false }))
  readonly texture = this.#first.texture
  readonly #uniforms = {
    tDiffuse: { value: null as Texture | null },
    /** Step from one sample of the blur to the next, in texture coordinates. */
    stride: { value: new Vector2() },
  }
  readonly #blur = this.#disposables.keep(
    new FullScreenQuad(this.#disposables.keep(createScreenMaterial(blur, this.#uniforms))),
  )

  /** `rounds`: how often it is blurred, each time both ways. */
  constructor(readonly rounds: number) {}

  /** Sets the size of the picture around which the glow is laid, in drawn pixels. */
  setSize(width: number, height: number): void {
    for (const target of [this.#first, this.#second])
      target.setSize(Math.max(1, Math.floor(width / 2)), Math.max(1, Math.floor(height / 2)))
  }

  /** Draws the glow. `radius`: distance between two samples of the blur, in texels of the glow's texture. */
  draw(renderer: WebGLRenderer, radius: number, drawCity: (target: WebGLRenderTarget) => void): void {
    if (!this.city) return
    this.city.glowOnly(true)
    drawCity(this.#first)
    this.city.glowOnly(false)
    if (radius > 0) {
      const { width, height } = this.#first
      for (let round = 0; round < this.rounds; round++) {
        this.#smear(renderer, this.#first, this.#second, radius / width, 0)
        this.#smear(renderer, this.#second, this.#first, 0, radius / height)
      }
    }
    renderer.setRenderTarget(null)
  }

  #smear(renderer: WebGLRenderer, from: WebGLRenderTarget, to: WebGLRenderTarget, x: number, y: number): void {
    this.#uniforms.tDiffuse.value = from.texture
    this.#uniforms.stride.value.set(x, y)
    renderer.setRenderTarget(to)
    this.#blur.render(renderer)
  }

  dispose(): void {
    this.#disposables.dispose()
  }
}
