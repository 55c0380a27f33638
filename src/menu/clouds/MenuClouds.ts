import {
  DynamicDrawUsage,
  InstancedBufferAttribute,
  InstancedBufferGeometry,
  Mesh,
  PlaneGeometry,
  ShaderMaterial,
  type Texture,
  type TypedArray,
  UniformsLib,
  UniformsUtils,
} from 'three'
import { Belongings } from '@/core/Belongings'
import { clamp } from '@/core/maths'
import type { Scenery } from '../scenery'
import fragmentShader from './clouds.frag.glsl?raw'
import vertexShader from './clouds.vert.glsl?raw'

export interface CloudLayer {
  readonly z: number
  readonly speedMult: number
  readonly scaleMult: number
  readonly opacity: number
  readonly count: number
}

/** Default settings of the clouds. Lengths are units of the scene. */
export const MENU_CLOUD_DEFAULTS = {
  /** Size of the area in which clouds drift, until `setViewport` fits it to the view. */
  baseWidth: 20,
  baseHeight: 14,
  /** Limits for the height of the clouds' middles. */
  minY: Number.NEGATIVE_INFINITY,
  maxY: Number.POSITIVE_INFINITY,
  baseSpeed: 0.315, // per second
  layers: [
    { z: -10, speedMult: 0.15, scaleMult: 2, opacity: 0.9, count: 8 },
    { z: -6, speedMult: 0.3, scaleMult: 1.5, opacity: 0.95, count: 10 },
  ] as readonly CloudLayer[],
}

const SHADOW_X = 0.08
const SHADOW_Y = -0.12
const SHADOW_Z = -0.1
const SHADOW_COLOR = [0.6, 0.65, 0.75]
const TINTS = [
  [1, 1, 1],
  [0.98, 0.98, 1],
  [1, 0.99, 0.97],
]

interface Puff {
  readonly offsetX: number
  readonly offsetY: number
  readonly z: number
  readonly size: number
  readonly turn: number
  readonly turnSpeed: number
  /** Index of the puff in the list of instances. */
  place: number
  /** Index of the puff's shadow in the list of instances. */
  shadowPlace: number
  readonly picture: number
  readonly color: readonly number[]
  /** Opacity in the cloud, 0..1: puffs at its edge are thinner. */
  readonly opacity: number
}

/** A slow sine movement. `phase` is radians, `speed` radians per second. */
interface Swing {
  readonly phase: number
  readonly speed: number
  readonly amount: number
}

interface Cloud {
  readonly layer: CloudLayer
  x: number
  baseY: number
  readonly speed: number
  readonly size: number
  readonly drift: Swing
  readonly morph: Swing
  readonly pulse: Swing
  readonly puffs: readonly Puff[]
}

const between = (least: number, most: number) => least + (most - least) * Math.random()

const swing = (speed: number, speedRange: number, amount: number, amountRange: number): Swing => ({
  phase: between(0, 2 * Math.PI),
  speed: between(speed, speed + speedRange),
  amount: between(amount, amount + amountRange),
})

/**
 * Random clouds that drift to the right and come back on the left. Each cloud is a cluster of puffs, with a faint
 * shadow behind every puff. One draw call draws all of them, far to near. Move `object` to move all clouds.
 */
export class MenuClouds implements Scenery {
  readonly object: Mesh<InstancedBufferGeometry, ShaderMaterial>
  readonly clouds: readonly Cloud[]
  readonly options: typeof MENU_CLOUD_DEFAULTS
  readonly bounds: { width: number; height: number }
  #time = 0
  readonly #disposables = new Belongings()
  /** x, y, rotation and size of each instance. */
  readonly #places: InstancedBufferAttribute
  /** Red, green, blue and opacity of each instance. */
  readonly #paints: InstancedBufferAttribute

  /** `puffs`: the texture that `paintPuffs` paints. It is disposed of with the clouds. */
  constructor(puffs: Texture, options: Partial<typeof MENU_CLOUD_DEFAULTS> = {}) {
    this.options = { ...MENU_CLOUD_DEFAULTS, ...options }
    const { baseWidth, baseHeight, layers } = this.options
    this.bounds = { width: baseWidth, height: baseHeight }
    this.clouds = layers.flatMap((layer) => Array.from({ length: layer.count }, () => this.#createCloud(layer)))

    const pictures = this.clouds
      .flatMap(({ puffs }) => puffs)
      .flatMap((puff) => [
        { puff, isShadow: true, z: puff.z + SHADOW_Z },
        { puff, isShadow: false, z: puff.z },
      ])
      .sort((a, b) => a.z - b.z)
    const forms = new Float32Array(4 * pictures.length)
    for (const [i, { puff, isShadow, z }] of pictures.entries()) {
      if (isShadow) puff.shadowPlace = i
      else puff.place = i
      forms.set(isShadow ? [1.1, 0.65, z, puff.picture] : [1, 0.6, z, puff.picture], 4 * i)
    }
    const geometry = this.#disposables.keep(new InstancedBufferGeometry())
    const { index, attributes } = new PlaneGeometry()
    geometry.setIndex(index).setAttribute('position', attributes.position).setAttribute('uv', attributes.uv)
    this.#places = new InstancedBufferAttribute(new Float32Array(4 * pictures.length), 4).setUsage(DynamicDrawUsage)
    this.#paints = new InstancedBufferAttribute(new Float32Array(4 * pictures.length), 4)
    geometry.setAttribute('form', new InstancedBufferAttribute(forms, 4))
    geometry.setAttribute('place', this.#places)
    geometry.setAttribute('paint', this.#paints)

    const material = new ShaderMaterial({
      uniforms: { ...UniformsUtils.clone(UniformsLib.fog), puffs: { value: puffs } },
      vertexShader,
      fragmentShader,
      fog: true,
      transparent: true,
      depthWrite: false,
    })
    this.#disposables.keep(puffs)
    this.object = new Mesh(geometry, this.#disposables.keep(material))
    this.object.frustumCulled = false
    this.object.renderOrder = -10
    this.setOpacity(({ opacity }) => opacity, 0.25)
    this.update(0, 0)
  }

  /** Fits the area in which clouds drift to the aspect ratio of the view. Clouds use it from their next round on. */
  setViewport(aspect: number): void {
    const { baseWidth, baseHeight } = this.options
    this.bounds.width = baseWidth * Math.max(1, 1.4 * aspect)
    this.bounds.height = baseHeight * (aspect < 1 ? 1.4 / aspect : 1.4)
  }

  setBand(minY: number, maxY: number): void {
    Object.assign(this.options, { minY, maxY })
    for (const cloud of this.clouds) cloud.baseY = this.clampY(cloud.baseY)
  }

  /**
   * Sets the opacity of the puffs in each layer. `shadowShare`: opacity of their shadows, as a share of it. `isEven`:
   * the edges of a cloud are as opaque as its middle.
   */
  setOpacity(opacity: (layer: CloudLayer) => number, shadowShare: number, isEven = false): void {
    const paints = this.#paints
    for (const { layer, puffs } of this.clouds) {
      for (const puff of puffs) {
        const [r, g, b] = puff.color
        const alpha = opacity(layer) * (isEven ? 1 : puff.opacity)
        paints.setXYZW(puff.place, r, g, b, alpha)
        paints.setXYZW(puff.shadowPlace, SHADOW_COLOR[0], SHADOW_COLOR[1], SHADOW_COLOR[2], alpha * shadowShare)
      }
    }
    paints.needsUpdate = true
  }

  clampY(y: number): number {
    return clamp(y, this.options.minY, this.options.maxY)
  }

  update(_time: number, dt: number): void {
    this.#time += dt
    const time = this.#time
    const places = this.#places.array
    for (const cloud of this.clouds) {
      this.#drift(cloud, dt)
      const { drift, morph, pulse } = cloud
      const y = this.clampY(cloud.baseY + Math.sin(time * drift.speed + drift.phase) * drift.amount)
      const swell = 1 + Math.sin(time * pulse.speed + pulse.phase) * pulse.amount
      const apart = Math.sin(time * morph.speed + morph.phase) * morph.amount
      const up = Math.cos(time * morph.speed * 0.7 + morph.phase) * morph.amount * 0.5
      for (const puff of cloud.puffs) {
        const px = cloud.x + puff.offsetX + (puff.offsetX > 0 ? apart : -apart)
        const py = y + puff.offsetY + up
        const turn = puff.turn + time * puff.turnSpeed
        write(places, puff.place, px, py, turn, puff.size * swell)
        write(places, puff.shadowPlace, px + SHADOW_X, py + SHADOW_Y, turn, puff.size * swell)
      }
    }
    this.#places.needsUpdate = true
  }

  dispose(): void {
    this.#disposables.dispose()
  }

  #drift(cloud: Cloud, dt: number): void {
    const { width, height } = this.bounds
    const edge = width / 2 + 3 * cloud.size
    cloud.x += cloud.speed * dt
    if (cloud.x <= edge) return
    cloud.x = -edge
    cloud.baseY = this.clampY(between(-0.425, 0.425) * height)
  }

  #createCloud(layer: CloudLayer): Cloud {
    const { width, height } = this.bounds
    const size = between(1.8, 4) * layer.scaleMult
    const z = layer.z + between(-1, 1)
    return {
      layer,
      x: between(-0.8, 0.8) * width,
      baseY: this.clampY(between(-0.45, 0.45) * height),
      speed: this.options.baseSpeed * layer.speedMult * between(0.7, 1.3),
      size,
      drift: swing(0.02, 0.015, 0.04, 0.03),
      morph: swing(0.008, 0.006, 0.12, 0.08),
      pulse: swing(0.006, 0.004, 0.06, 0.04),
      puffs: Array.from({ length: 12 + Math.floor(12 * Math.random()) }, () => createPuff(size, z)),
    }
  }
}

/** Makes a random puff of a cloud. Puffs in the middle are larger and denser. */
function createPuff(size: number, z: number): Puff {
  const angle = between(0, 2 * Math.PI)
  const distance = Math.sqrt(Math.random()) * 0.6 * size
  const offsetX = Math.cos(angle) * distance
  const offsetY = Math.sin(angle) * distance * 0.35
  const centrality = Math.max(0, 1 - Math.sqrt(offsetX ** 2 + 3 * offsetY ** 2) / (0.7 * size))
  const tint = TINTS[Math.floor(Math.random() * TINTS.length)]
  return {
    offsetX,
    offsetY,
    z: z + between(-0.25, 0.25),
    size: size * (0.5 + 0.9 * centrality) * between(0.6, 1.2),
    turn: between(0, 2 * Math.PI),
    turnSpeed: between(-4e-4, 4e-4),
    place: 0,
    shadowPlace: 0,
    picture: Math.floor(4 * Math.random()),
    color: tint.map((value) => value * (0.9 + 0.1 * centrality)),
    opacity: 0.5 + 0.5 * centrality,
  }
}

function write(places: TypedArray, place: number, x: number, y: number, turn: number, size: number): void {
  places[4 * place] = x
  places[4 * place + 1] = y
  places[4 * place + 2] = turn
  places[4 * place + 3] = size
}
