import {
  type BufferAttribute,
  type DataArrayTexture,
  DynamicDrawUsage,
  InstancedBufferAttribute,
  InstancedBufferGeometry,
  MathUtils,
  Mesh,
  PlaneGeometry,
  type Scene,
  type ShaderMaterial,
  Vector3,
} from 'three'
import { GameConstants } from '@/core/GameConstants'
import { clamp } from '@/core/maths'
import { parseSectionKey, sectionKey } from '@/core/tileMaths'
import type { WindReport } from '@/core/wind'
import { addToScene, airMaterial, FARTHEST, removeFromScene } from './air'
import fragmentShader from './cloud.frag.glsl?raw'
import vertexShader from './cloud.vert.glsl?raw'
import { CLOUD_SHAPES, drawCloudShapes } from './cloudShapes'

const { damp, randFloat, randFloatSpread, randInt } = MathUtils

const SECTION = GameConstants.GRID.POINT_WIDTH // m
/** New clouds appear up to this many sections from the player. They are still transparent there. */
const LOAD_RADIUS = 3
/** Clouds farther away than this many sections are removed. They are transparent by then. */
const UNLOAD_RADIUS = 4
const MAX_CLOUDS = (2 * UNLOAD_RADIUS + 1) ** 2
const MAX_FADE_DISTANCE = 4 * SECTION
const FADE_RATE = 0.6 // per second
const DRIFT = 9 // m/s in a storm

interface Cloud {
  /** Position relative to the cloud layer, which drifts with the wind. */
  readonly position: Vector3
  readonly spin: number
  size: number // m
  readonly shape: number
  baseOpacity: number
  currentOpacity: number
}

/**
 * Clouds a little below the bird, one above each section around it. The wind moves the whole layer, so its sections are
 * counted from the layer's origin, not from the world's.
 */
export class VolumetricClouds {
  readonly clouds = new Map<string, Cloud>()
  enabled = false
  /** Height of new clouds in metres. */
  cloudHeight = 67
  cloudScale = 226 // size of a cloud, m
  heightVariation = 25 // full width of the random spread of heights, m

  readonly mesh: Mesh<InstancedBufferGeometry, ShaderMaterial>
  readonly #shapes = { value: null as DataArrayTexture | null }
  #gx = Number.NaN
  #gz = Number.NaN

  constructor(scene: Scene) {
    const uniforms = { shapes: this.#shapes }
    this.mesh = addToScene(scene, new Mesh(createSheets(), airMaterial({ uniforms, vertexShader, fragmentShader })))
    this.mesh.renderOrder = FARTHEST + 1
  }

  setEnabled(on: boolean): void {
    this.enabled = on
    if (on) this.#shapes.value ??= drawCloudShapes()
    else this.clearLoadedClouds()
  }

  /**
   * Updates the clouds for a frame. `lift`: how far a dive has raised the city, in metres. The clouds rise with it, so
   * the bird dives below them.
   */
  update(player: Vector3, dt: number, wind: WindReport | null, lift: number): void {
    if (!this.enabled) return
    const { position: layer } = this.mesh
    layer.y = lift
    if (wind) {
      layer.x += Math.sin(wind.angle) * wind.strength * DRIFT * dt
      layer.z += Math.cos(wind.angle) * wind.strength * DRIFT * dt
    }
    const x = player.x - layer.x
    const z = player.z - layer.z
    this.#enterSection(Math.floor(x / SECTION), Math.floor(z / SECTION))
    for (const cloud of this.clouds.values()) fade(cloud, x, z, dt)
    this.#show()
  }

  #enterSection(gx: number, gz: number): void {
    if (gx === this.#gx && gz === this.#gz) return
    this.#gx = gx
    this.#gz = gz
    for (const key of this.clouds.keys()) {
      const section = parseSectionKey(key)
      if (Math.max(Math.abs(section.gx - gx), Math.abs(section.gz - gz)) > UNLOAD_RADIUS) this.clouds.delete(key)
    }
    for (let dx = -LOAD_RADIUS; dx <= LOAD_RADIUS; dx++) {
      for (let dz = -LOAD_RADIUS; dz <= LOAD_RADIUS; dz++) this.createCloudsForGridSection(gx + dx, gz + dz)
    }
  }

  createCloudsForGridSection(gx: number, gz: number): void {
    const key = sectionKey(gx, gz)
    if (this.clouds.has(key)) return
    const height = this.cloudHeight + randFloatSpread(this.heightVariation)
    this.clouds.set(key, {
      position: new Vector3((gx + Math.random()) * SECTION, height, (gz + Math.random()) * SECTION),
      spin: randFloat(0, 2 * Math.PI),
      size: this.cloudScale * randFloat(0.7, 1.3),
      shape: randInt(0, CLOUD_SHAPES - 1),
      baseOpacity: 0.65,
      currentOpacity: 0,
    })
  }

  #show(): void {
    const { geometry } = this.mesh
    const { place, traits } = geometry.attributes as Record<string, BufferAttribute>
    let count = 0
    for (const { position, size, spin, currentOpacity, shape } of this.clouds.values()) {
      if (currentOpacity <= 0.01) continue
      place.array[4 * count] = position.x
      place.array[4 * count + 1] = position.y
      place.array[4 * count + 2] = position.z
      place.array[4 * count + 3] = size
      traits.array[3 * count] = spin
      traits.array[3 * count + 1] = currentOpacity
      traits.array[3 * count + 2] = shape
      count++
    }
    place.needsUpdate = traits.needsUpdate = true
    geometry.instanceCount = count
    this.mesh.visible = count > 0
  }

  clearLoadedClouds(): void {
    this.clouds.clear()
    this.mesh.visible = false
    this.#gx = Number.NaN
  }

  /** Sets the size of all clouds, including existing ones. */
  setCloudScale(scale: number): void {
    this.cloudScale = scale
    for (const cloud of this.clouds.values()) cloud.size = scale * randFloat(0.7, 1.3)
  }

  dispose(): void {
    removeFromScene(this.mesh)
    this.#shapes.value?.dispose()
  }
}

/**
 * Updates the opacity of a cloud. Clouds are transparent above the player and at the distance where they appear and
 * disappear. `x` and `z` are the player's position in the cloud layer.
 */
function fade(cloud: Cloud, x: number, z: number, dt: number): void {
  const dx = cloud.position.x - x
  const dz = cloud.position.z - z
  const share = Math.sqrt(dx * dx + dz * dz) / MAX_FADE_DISTANCE
  const target = cloud.baseOpacity * clamp(Math.min(share, 1 - share) / 0.3, 0, 1)
  cloud.currentOpacity = damp(cloud.currentOpacity, target, FADE_RATE, dt)
}

function createSheets(): InstancedBufferGeometry {
  const { index, attributes } = new PlaneGeometry(0.76, 0.76) // the part of its texture that a cloud covers
  const changing = (itemSize: number) =>
    new InstancedBufferAttribute(new Float32Array(itemSize * MAX_CLOUDS), itemSize).setUsage(DynamicDrawUsage)
  return new InstancedBufferGeometry()
    .setIndex(index)
    .setAttribute('position', attributes.position)
    .setAttribute('place', changing(4))
    .setAttribute('traits', changing(3)) as InstancedBufferGeometry
}
