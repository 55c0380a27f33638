import {
  type PerspectiveCamera,
  type Scene,
  type ShaderMaterial,
  type Texture,
  Vector2,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three'
import { FullScreenQuad, Pass } from 'three/addons/postprocessing/Pass.js'
import { CopyShader } from 'three/addons/shaders/CopyShader.js'
import { Belongings } from '@/core/Belongings'
import { isFogExp2 } from '@/core/threeKinds'
import { createScreenMaterial } from '../../screenMaterial'
import blur from './blur.frag.glsl?raw'
import combined from './combined.frag.glsl?raw'
import common from './common.glsl?raw'
import contact from './contact.frag.glsl?raw'
import diagonals from './diagonals.glsl?raw'
import edge from './edge.frag.glsl?raw'
import highlight from './highlight.frag.glsl?raw'
import ring from './ring.glsl?raw'
import standard from './standard.frag.glsl?raw'
import stylized from './stylized.frag.glsl?raw'

/** Reach in texels when `radius` is 1, for the modes that sample the corners of a square. */
const SQUARE_RADIUS = 128

/**
 * Shades creases, outlines or both, depending on the mode. It uses only the depth of the picture. `blurEnabled` and
 * `halfResolution` affect the whole picture, not only the shading.
 */
export class SSAOPass extends Pass {
  radius = 0.5
  intensity = 1
  /**
   * How much nearer another surface must be to cause shading, as a share of the distance. The "stylized" mode uses a
   * tenth of it.
   */
  bias = 0.025
  blurEnabled = true
  halfResolution = false
  mode = 'standard'
  /** Strength of the outlines in the "combined" mode. */
  edgeIntensity = 0.5

  readonly #disposables = new Belongings()
  readonly ssaoMaterialStandard = this.#shading(ring, standard)
  readonly ssaoMaterialStylized = this.#shading(diagonals, stylized)
  readonly ssaoMaterialHighlight = this.#shading(diagonals, highlight)
  readonly ssaoMaterialCombined = this.#shading(ring, diagonals, combined)
  readonly ssaoMaterialEdge = this.#shading(edge)
  readonly ssaoMaterialContact = this.#shading(contact)
  readonly blurMaterial = this.#material(blur)
  readonly copyMaterial = this.#material(CopyShader.fragmentShader, { opacity: { value: 1 } })
  ssaoMaterial = this.ssaoMaterialStandard
  readonly ssaoRenderTarget = this.#disposables.keep(new WebGLRenderTarget(1, 1, { depthBuffer: false }))
  readonly blurRenderTarget = this.#disposables.keep(new WebGLRenderTarget(1, 1, { depthBuffer: false }))
  readonly #quad = this.#disposables.keep(new FullScreenQuad())

  constructor(
    readonly scene: Scene,
    readonly camera: PerspectiveCamera,
  ) {
    super()
  }

  /**
   * Selects the mode. "edge-8-bright" for example takes eight samples and brightens. Unknown names select "standard".
   */
  setMode(name: string): void {
    this.mode = name
    this.ssaoMaterial = this.#materialOf(name)
    const { edgeMode, sampleCount: count } = this.ssaoMaterialEdge.uniforms
    edgeMode.value = name.includes('bright') ? 1 : 0
    count.value = sampleCount(name)
    this.ssaoMaterialContact.uniforms.contactMode.value = name === 'contact-bright' ? 1 : 0
    this.updateUniforms()
  }

  /** Writes the settings into the shaders. Call it when a field or the camera's near or far plane has changed. */
  updateUniforms(): void {
    const { camera, intensity, bias, radius, edgeIntensity } = this
    for (const { uniforms } of [...this.#modes, this.blurMaterial]) {
      uniforms.resolution.value.set(this.ssaoRenderTarget.width, this.ssaoRenderTarget.height)
    }
    for (const material of this.#modes) {
      const isSquare = material === this.ssaoMaterialStylized || material === this.ssaoMaterialHighlight
      const { uniforms } = material
      uniforms.cameraNear.value = camera.near
      uniforms.cameraFar.value = camera.far
      uniforms.intensity.value = intensity
      uniforms.bias.value = bias
      uniforms.radius.value = isSquare ? SQUARE_RADIUS * radius : radius
      uniforms.edgeIntensity.value = edgeIntensity
    }
  }

  /** `width` and `height` are device pixels. */
  override setSize(width: number, height: number): void {
    const scale = this.halfResolution ? 0.5 : 1
    const size = [width, height].map((pixels) => Math.max(1, Math.floor(pixels * scale))) as [number, number]
    this.ssaoRenderTarget.setSize(...size)
    this.blurRenderTarget.setSize(...size)
    this.updateUniforms()
  }

  override render(renderer: WebGLRenderer, writeBuffer: WebGLRenderTarget, readBuffer: WebGLRenderTarget): void {
    const { ssaoMaterial, ssaoRenderTarget, blurRenderTarget } = this
    const { fog } = this.scene
    ssaoMaterial.uniforms.tDepth.value = readBuffer.depthTexture
    ssaoMaterial.uniforms.fogDensity.value = isFogExp2(fog) ? fog.density : 0
    this.#draw(renderer, ssaoMaterial, readBuffer.texture, ssaoRenderTarget)
    if (this.blurEnabled) this.#draw(renderer, this.blurMaterial, ssaoRenderTarget.texture, blurRenderTarget)
    const { texture } = this.blurEnabled ? blurRenderTarget : ssaoRenderTarget
    this.#draw(renderer, this.copyMaterial, texture, this.renderToScreen ? null : writeBuffer)
  }

  override dispose(): void {
    this.#disposables.dispose()
  }

  get #modes(): ShaderMaterial[] {
    return [
      this.ssaoMaterialStandard,
      this.ssaoMaterialStylized,
      this.ssaoMaterialHighlight,
      this.ssaoMaterialCombined,
      this.ssaoMaterialEdge,
      this.ssaoMaterialContact,
    ]
  }

  #materialOf(mode: string): ShaderMaterial {
    if (mode === 'stylized') return this.ssaoMaterialStylized
    if (mode === 'highlight') return this.ssaoMaterialHighlight
    if (mode === 'combined') return this.ssaoMaterialCombined
    if (mode.startsWith('edge')) return this.ssaoMaterialEdge
    return /^contact(-dark|-bright)?$/.test(mode) ? this.ssaoMaterialContact : this.ssaoMaterialStandard
  }

  #draw(renderer: WebGLRenderer, material: ShaderMaterial, source: Texture, target: WebGLRenderTarget | null): void {
    material.uniforms.tDiffuse.value = source
    this.#quad.material = material
    renderer.setRenderTarget(target)
    this.#quad.render(renderer)
  }

  #shading(...pieces: string[]): ShaderMaterial {
    return this.#material([common, ...pieces].join('\n'), {
      tDepth: { value: null },
      cameraNear: { value: 1 },
      cameraFar: { value: 1 },
      intensity: { value: 1 },
      bias: { value: 0 },
      radius: { value: 1 },
      edgeIntensity: { value: 0 },
      fogDensity: { value: 0 },
      edgeMode: { value: 0 },
      sampleCount: { value: 4 },
      contactMode: { value: 0 },
    })
  }

  #material(fragmentShader: string, uniforms = {}): ShaderMaterial {
    return this.#disposables.keep(
      createScreenMaterial(fragmentShader, {
        tDiffuse: { value: null },
        resolution: { value: new Vector2() },
        ...uniforms,
      }),
    )
  }
}

/** The number of depth samples from the end of a mode's name, such as "-8"; 4 if there is none. */
export function sampleCount(mode: string): number {
  return [1, 2, 8].find((count) => mode.includes(`-${count}`)) ?? 4
}
