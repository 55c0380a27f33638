import { AdditiveBlending, type Box3, Color, DoubleSide, Mesh, PlaneGeometry, ShaderMaterial } from 'three'
import { Belongings } from '@/core/Belongings'
import type { CapsuleParams } from '../../params/capsuleParams'
import { LETTER_LAYER } from '../../picture/layers'
import fragmentShader from './glow.frag.glsl?raw'
import vertexShader from './glow.vert.glsl?raw'

/** Distance of the halo behind the bird's middle. */
const BEHIND = 0.05

/**
 * A halo behind the posed bird. It has no outlines, and isn't on the foreground layer, where its transparent corners
 * would cover the picture's frame.
 */
export class PigeonGlow {
  readonly #disposables = new Belongings()
  readonly #uniforms = { color: { value: new Color() }, opacity: { value: 0 }, depth: { value: 0 } }
  readonly object = new Mesh(
    this.#disposables.keep(new PlaneGeometry()),
    this.#disposables.keep(
      new ShaderMaterial({
        uniforms: this.#uniforms,
        vertexShader,
        fragmentShader,
        transparent: true,
        depthWrite: false,
        blending: AdditiveBlending,
        side: DoubleSide,
      }),
    ),
  )

  constructor(readonly params: CapsuleParams) {
    this.object.layers.set(LETTER_LAYER)
  }

  updatePigeonSilhouetteGlow(bird: Box3): void {
    const { object, params } = this
    object.visible = params.pigeonSilhouetteGlow
    bird.getCenter(object.position).z -= BEHIND
    bird.getSize(object.scale)
    this.#uniforms.depth.value = object.scale.z / 2
    object.scale.multiplyScalar(params.pigeonSilhouetteGlowSize).setZ(1)
    this.#uniforms.color.value.set(params.pigeonSilhouetteGlowColor)
    this.#uniforms.opacity.value = params.pigeonSilhouetteGlowIntensity
  }

  dispose(): void {
    this.#disposables.dispose()
  }
}
