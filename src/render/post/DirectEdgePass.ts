import {
  DepthTexture,
  type PerspectiveCamera,
  type Texture,
  type TextureDataType,
  UnsignedIntType,
  Vector2,
  Vector3,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three'
import { FullScreenQuad } from 'three/addons/postprocessing/Pass.js'
import { Belongings } from '@/core/Belongings'
import { hasStrongGpu } from '@/core/device/DevicePerformance'
import '../city/chunks'
import { createScreenMaterial } from '../screenMaterial'
import directEdge from './directEdge.frag.glsl?raw'
import windowGlow from './windowGlow.glsl?raw'

/** The scene is drawn into `target`; one pass over it gives the finished picture. */
export class DirectEdgePass {
  readonly target: WebGLRenderTarget
  readonly uniforms = createUniforms()

  readonly #mine = new Belongings()
  readonly #size = new Vector2()
  readonly #picture = this.#mine.keep(
    new FullScreenQuad(this.#mine.keep(createScreenMaterial(windowGlow + directEdge, this.uniforms))),
  )

  constructor(
    readonly renderer: WebGLRenderer,
    camera: PerspectiveCamera,
    scale: number,
  ) {
    this.target = this.#mine.keep(createTarget())
    this.uniforms.tDiffuse.value = this.target.texture
    this.uniforms.tDepth.value = this.target.depthTexture
    this.uniforms.cameraNear.value = camera.near
    this.uniforms.cameraFar.value = camera.far
    this.resize(scale)
  }

  /** `scale`: of the screen's own pixels. */
  resize(scale: number): void {
    const { x, y } = this.renderer.getSize(this.#size).multiplyScalar(this.renderer.getPixelRatio() * scale)
    this.target.setSize(Math.max(1, Math.floor(x)), Math.max(1, Math.floor(y)))
    this.uniforms.texelSize.value.set(1 / this.target.width, 1 / this.target.height)
  }

  /** To the screen. */
  render(): void {
    this.renderer.setRenderTarget(null)
    this.#picture.render(this.renderer)
  }

  dispose(): void {
    this.#mine.dispose()
  }
}

/** Ten bits a channel, in the memory of eight: the veils of the sky are too soft for 256 shades. */
function createTarget(): WebGLRenderTarget {
  const depthTexture = new DepthTexture(1, 1, UnsignedIntType)
  // With four samples a pixel roofs, ropes and wings have smooth edges, and none crawls as the bird moves.
  const target = new WebGLRenderTarget(1, 1, { depthTexture, samples: hasStrongGpu() ? 4 : 0 })
  target.texture.internalFormat = 'RGB10_A2'
  // three.js has no constant for it, but takes the name that WebGL gives it.
  target.texture.type = 'UNSIGNED_INT_2_10_10_10_REV' as unknown as TextureDataType
  return target
}

const createUniforms = () => ({
  tDiffuse: { value: null as Texture | null },
  tDepth: { value: null as Texture | null },
  tWindowBloom: { value: null as Texture | null },
  texelSize: { value: new Vector2() },
  cameraNear: { value: 1 },
  cameraFar: { value: 2500 },
  intensity: { value: 1 },
  edgeStrength: { value: 0.5 },
  pseudoNormalStrength: { value: 0.45 },
  windowBloomStrength: { value: 0 },
  edgeMode: { value: 0 },
  sampleCount: { value: 4 },
  fogDensity: { value: 0 },
  // Of the screen's height, from the bottom left.
  shockwaveCenter: { value: new Vector2(0.5, 0.5) },
  shockwaveRadius: { value: 0 },
  shockwaveStrength: { value: 0 },
  shockwaveWidth: { value: 0.06 },
  shockwaveTime: { value: 0 }, // s
  shockwaveMaskRadius: { value: 0.12 },
  time: { value: 0 }, // s
  sunScreenUV: { value: new Vector2(0.5, 0.6) },
  raysColorScale: { value: new Vector3() },
  filmGrainIntensity: { value: 0.04 },
  comfortVignette: { value: 0 },
  perchHaze: { value: 0 },
  perchNearDist: { value: 60 }, // m
  perchNearFade: { value: 70 }, // m
  perchBlurScale: { value: 11 }, // pixels
})
