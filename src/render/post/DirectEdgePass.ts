import {
  DepthTexture,
  Matrix4,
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

/** Turns the scene, which must be drawn into `target`, into the finished picture with a single full-screen pass. */
export class DirectEdgePass {
  readonly target: WebGLRenderTarget
  readonly uniforms = createUniforms()

  readonly #disposables = new Belongings()
  readonly #size = new Vector2()
  readonly #picture = this.#disposables.keep(
    new FullScreenQuad(this.#disposables.keep(createScreenMaterial(windowGlow + directEdge, this.uniforms))),
  )

  constructor(
    readonly renderer: WebGLRenderer,
    camera: PerspectiveCamera,
    scale: number,
  ) {
    this.target = this.#disposables.keep(createTarget())
    this.uniforms.tDiffuse.value = this.target.texture
    this.uniforms.tDepth.value = this.target.depthTexture
    this.uniforms.cameraNear.value = camera.near
    this.uniforms.cameraFar.value = camera.far
    this.uniforms.cameraPlace.value = camera.matrixWorld
    this.uniforms.fromPicture.value = camera.projectionMatrixInverse
    this.resize(scale)
  }

  /** Adapts the target to the renderer's size. `scale`: the share of the screen's resolution, 1 is full. */
  resize(scale: number): void {
    const { x, y } = this.renderer.getSize(this.#size).multiplyScalar(this.renderer.getPixelRatio() * scale)
    this.target.setSize(Math.max(1, Math.floor(x)), Math.max(1, Math.floor(y)))
    this.uniforms.texelSize.value.set(1 / this.target.width, 1 / this.target.height)
  }

  /** Draws the finished picture to the screen. */
  render(): void {
    this.renderer.setRenderTarget(null)
    this.#picture.render(this.renderer)
  }

  dispose(): void {
    this.#disposables.dispose()
  }
}

/**
 * The render target with colour and depth. It has ten bits per colour channel and needs no more memory than with eight:
 * 256 shades would show as bands in the soft gradients of the sky.
 */
function createTarget(): WebGLRenderTarget {
  const depthTexture = new DepthTexture(1, 1, UnsignedIntType)
  // Four samples per pixel smooth the edges of roofs, ropes and wings, which would flicker while the bird moves.
  const target = new WebGLRenderTarget(1, 1, { depthTexture, samples: hasStrongGpu() ? 4 : 0 })
  target.texture.internalFormat = 'RGB10_A2'
  // three.js has no constant for this type, but accepts the name that WebGL gives it.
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
  cameraPlace: { value: new Matrix4() },
  fromPicture: { value: new Matrix4() },
  // Without a city the world has no end.
  worldEdgeMin: { value: new Vector2().setScalar(-1e6) },
  worldEdgeMax: { value: new Vector2().setScalar(1e6) },
  edgeFadeWidth: { value: 0 },
  intensity: { value: 1 },
  edgeStrength: { value: 0.5 },
  pseudoNormalStrength: { value: 0.45 },
  windowBloomStrength: { value: 0 },
  edgeMode: { value: 0 },
  sampleCount: { value: 4 },
  fogDensity: { value: 0 },
  // The shockwave's centre is in screen coordinates from 0 to 1, starting at the bottom left. Its radius and width are
  // shares of the screen's height.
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
