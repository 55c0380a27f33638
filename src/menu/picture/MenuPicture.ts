import {
  DepthTexture,
  type PerspectiveCamera,
  type Scene,
  UnsignedIntType,
  Vector2,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three'
import { FullScreenQuad } from 'three/addons/postprocessing/Pass.js'
import { Belongings } from '@/core/Belongings'
import { hasStrongGpu } from '@/core/device/DevicePerformance'
import { createScreenMaterial } from '@/render/screenMaterial'
import type { Cityscape } from '../city/createCityscape'
import type { MenuParams } from '../params'
import edges from './edges.frag.glsl?raw'
import { WindowGlow } from './WindowGlow'

/**
 * Draws the scene and finishes the picture, with brighter edges in the distance and a glow around lit windows. Linear
 * colour values are shown without conversion to sRGB, so colours are darker than their CSS text: the palettes are made
 * for that.
 */
export class MenuPicture {
  readonly #disposables = new Belongings()
  /** The unfinished picture. Four samples per pixel give wires and boards smooth edges. */
  readonly #target = this.#disposables.keep(
    new WebGLRenderTarget(1, 1, {
      depthTexture: new DepthTexture(1, 1, UnsignedIntType),
      samples: hasStrongGpu() ? 4 : 0,
    }),
  )
  readonly #glow = this.#disposables.keep(new WindowGlow(2))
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
  readonly #finish = this.#disposables.keep(
    new FullScreenQuad(this.#disposables.keep(createScreenMaterial(edges, this.#uniforms))),
  )

  constructor(
    readonly renderer: WebGLRenderer,
    readonly params: MenuParams,
  ) {}

  /** Fits the picture to the size of the renderer. */
  fit(): void {
    const { x: width, y: height } = this.renderer.getDrawingBufferSize(this.#size)
    this.#target.setSize(width, height)
    this.#uniforms.texelSize.value.set(1 / width, 1 / height)
    this.#glow.setSize(width, height)
  }

  draw(scene: Scene, camera: PerspectiveCamera, city: Cityscape): void {
    const { renderer, params } = this
    const uniforms = this.#uniforms
    const glows = params.windowBloomEnabled && params.windowsEnabled
    if (glows) {
      this.#glow.city = city
      this.#glow.draw(renderer, params.windowBloomRadius, (target) => {
        renderer.setRenderTarget(target)
        renderer.render(city.object, camera)
      })
    }
    renderer.setRenderTarget(this.#target)
    renderer.render(scene, camera)
    uniforms.cameraNear.value = camera.near
    uniforms.cameraFar.value = camera.far
    uniforms.windowBloomStrength.value = glows ? params.windowBloomStrength : 0
    renderer.setRenderTarget(null)
    this.#finish.render(renderer)
  }

  dispose(): void {
    this.#disposables.dispose()
  }
}
