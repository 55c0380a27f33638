import { Color, DoubleSide, type IUniform, ShaderMaterial } from 'three'
import { wingStrokeDefaults } from '@/render/pigeons/wingStroke'
import fragmentShader from './flock.frag.glsl?raw'
import vertexShader from './flock.vert.glsl?raw'

type Uniforms = Record<string, IUniform>
/** The material as seen for one look and one variant: these uniforms read and write those of the one material. */
export type PlumageView = { readonly uniforms: Uniforms }

/** Names of the looks, in the order of `PigeonLook`. */
const POOLS = ['defaultPigeon', 'hitPigeon', 'hitSoulmate'] as const
const VARIANTS = [0, 1, 2]

/** Values for the three rhythms of wings, one of which every pigeon has. */
const byVariant = () => ({
  flapSpeed: [17, 19, 15.5], // radians a second
  flapAmount: [0.9, 0.83, 0.95], // radians
  timeOffset: [0, 0.66 * Math.PI, 1.33 * Math.PI],
  wingAsymmetry: [1, 1, 1],
})

const byLook = () => ({
  color: [0x000000, 0xff0000, 0xffffff].map((color) => new Color(color)),
  blueTintAmount: [0.3, 0, 0],
})

const TUNABLE = new Set(['flapSpeed', 'flapAmount', 'wingAsymmetry', ...Object.keys(wingStrokeDefaults)])

/** The one material of all pigeons. The tuning console sees it as nine: three looks with three wing rhythms each. */
export class MaterialManager {
  readonly material: ShaderMaterial
  readonly materialPools: Record<(typeof POOLS)[number], PlumageView[]>

  constructor() {
    const [variants, looks] = [byVariant(), byLook()]
    const common = toUniforms({
      ...wingStrokeDefaults,
      time: 0, // seconds
      size: 10, // world units per unit of the model
      fadeInStartDistance: 350, // distance from which pigeons are invisible
      fadeInEndDistance: 30, // distance up to which pigeons are opaque
      fogColor: new Color(0x888888),
    })
    this.material = new ShaderMaterial({
      vertexShader,
      fragmentShader,
      uniforms: { ...common, ...toUniforms(variants), ...toUniforms(looks) },
      transparent: true,
      depthWrite: false,
      side: DoubleSide,
    })
    const view = (look: number) =>
      VARIANTS.map((variant) => ({ uniforms: { ...common, ...placesIn(variants, variant), ...placesIn(looks, look) } }))
    this.materialPools = { defaultPigeon: view(0), hitPigeon: view(1), hitSoulmate: view(2) }
  }

  updateFogColor(color: Color): void {
    this.material.uniforms.fogColor.value.copy(color)
  }

  /** Changes parameters of the wings for all pigeons. Names of other uniforms are ignored. */
  updateWingParameters(parameters: Readonly<Record<string, number>>): void {
    for (const [name, value] of Object.entries(parameters)) {
      if (!TUNABLE.has(name)) continue
      for (const { uniforms } of this.materialPools.defaultPigeon) uniforms[name].value = value
    }
  }

  dispose(): void {
    this.material.dispose()
  }
}

const toUniforms = (values: object): Uniforms =>
  Object.fromEntries(Object.entries(values).map(([name, value]) => [name, { value }]))

/** Uniforms that read and write the item `place` of each list. */
const placesIn = (lists: Record<string, unknown[]>, place: number): Uniforms =>
  Object.fromEntries(
    Object.entries(lists).map(([name, list]) => [
      name,
      {
        get value() {
          return list[place]
        },
        set value(value) {
          list[place] = value
        },
      },
    ]),
  )
