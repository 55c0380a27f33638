import {
  Group,
  InstancedBufferAttribute,
  InstancedBufferGeometry,
  Matrix4,
  Mesh,
  PlaneGeometry,
  ShaderMaterial,
  UniformsLib,
  UniformsUtils,
  type Vector3,
} from 'three'
import { Belongings } from '@/core/Belongings'
import { GameConstants } from '@/core/GameConstants'
import { hashIntToUnit } from '@/core/prng'
import { worldEdgeUniforms } from '@/render/city/surface'
import { sampleHeightmapWorld } from '../heights/HeightmapManager'
import type { Tile } from '../tenants/Tenants'
import { placePlumes } from './placePlumes'
import fragmentShader from './smoke.frag.glsl?raw'
import vertexShader from './smoke.vert.glsl?raw'

const SMOKE_PUFFS_PER_PLUME = 16
const SMOKE_MAX_POINTS = 4096

interface Plume {
  /** Lower end of the plume in the city's container. */
  foot: Vector3
  /** Seed for the puffs of the plume. It stays the same as long as the plume exists. */
  number: number
}

/** Smoke over the city: columns of soft puffs that rise, swell, sway and fade, all in one draw call. */
export class ChimneySmoke {
  readonly container = new Group()
  readonly tilePlumes = new Map<string, readonly Plume[]>()
  readonly #disposables = new Belongings()
  readonly #feet = new InstancedBufferAttribute(new Float32Array(3 * SMOKE_MAX_POINTS), 3)
  readonly #puffs = new InstancedBufferAttribute(new Float32Array(4 * SMOKE_MAX_POINTS), 4)
  readonly #geometry = this.#disposables.keep(new InstancedBufferGeometry())
  readonly #time = { value: 0 }

  constructor() {
    const square = new PlaneGeometry()
    this.#geometry
      .setIndex(square.index)
      .setAttribute('position', square.getAttribute('position'))
      .setAttribute('foot', this.#feet)
      .setAttribute('puffData', this.#puffs)
    const material = new ShaderMaterial({
      vertexShader,
      fragmentShader,
      uniforms: {
        ...UniformsUtils.clone(UniformsLib.fog),
        ...worldEdgeUniforms(),
        time: this.#time,
      },
      transparent: true,
      depthWrite: false,
      fog: true,
    })
    const mesh = new Mesh(this.#geometry, this.#disposables.keep(material))
    mesh.frustumCulled = false
    mesh.renderOrder = 150
    this.container.add(mesh)
    this.#write()
  }

  loadForTile({ section: { tileKey, container, heights }, column, row, water, lawns }: Tile): void {
    container.updateWorldMatrix(true, true)
    const origin = new Matrix4().makeTranslation(0, GameConstants.SCENE.GROUND_LEVEL_OFFSET, 0)
    const toWorld = new Matrix4().multiplyMatrices(container.matrixWorld, origin)
    const toMesh = ({ matrixWorld }: Mesh) => matrixWorld.clone().invert().multiply(toWorld)
    const taken = new Set([...this.tilePlumes.values()].flat().map(({ number }) => number))
    let number = 0
    const plumes = placePlumes([...water, ...lawns], { column, row }, toMesh).map((foot) => {
      while (taken.has(number)) number++
      foot.applyMatrix4(origin).add(container.position)
      foot.y += sampleHeightmapWorld(foot.x, foot.z, heights)
      return { foot, number: number++ }
    })
    this.tilePlumes.set(tileKey, plumes)
    this.#write()
  }

  unloadForTile(tileKey: string): void {
    if (this.tilePlumes.delete(tileKey)) this.#write()
  }

  /** Moves the smoke. `time` is in seconds. */
  update(time: number): void {
    this.#time.value = time
  }

  dispose(): void {
    this.container.removeFromParent()
    this.#disposables.dispose()
  }

  #write(): void {
    let count = 0
    for (const { foot, number } of [...this.tilePlumes.values()].flat()) {
      for (let puff = 0; puff < SMOKE_PUFFS_PER_PLUME && count < SMOKE_MAX_POINTS; puff++) {
        const seed = 100 * number + puff
        const radius = 8 + 5 * hashIntToUnit(seed + 3571)
        this.#feet.setXYZ(count, foot.x, foot.y, foot.z)
        this.#puffs.setXYZW(count, puff, hashIntToUnit(seed), hashIntToUnit(seed + 7919), radius)
        count++
      }
    }
    this.#geometry.instanceCount = count
    this.#feet.needsUpdate = this.#puffs.needsUpdate = true
  }
}
