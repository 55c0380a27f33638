import {
  Box3,
  type Camera,
  DynamicDrawUsage,
  Frustum,
  InstancedBufferAttribute,
  type InstancedMesh,
  LOD,
  Matrix4,
  Sphere,
  Vector3,
} from 'three'
import type { Point } from '@/procgen/geometry2d'

/** Objects that are close together. They are drawn or skipped as a whole. */
export interface Block {
  /** Sphere around all of them, in the coordinates of the city's container. */
  readonly bounds: Sphere
  /** The matrices of the objects, with 16 numbers each. */
  readonly matrices: Float32Array
}

const foot = new Vector3()

/**
 * Groups objects by squares of ground. `edge`: size of a square in world units. `reach`: how far an object may extend
 * from its foot. `place` returns the matrix of an object.
 */
export function groupIntoBlocks<Thing extends Point>(
  things: readonly Thing[],
  edge: number,
  reach: number,
  place: (thing: Thing) => Matrix4,
): Block[] {
  const squares = new Map<number, Thing[]>()
  for (const thing of things) {
    const square = 4096 * Math.floor(thing.x / edge) + Math.floor(thing.z / edge)
    const neighbours = squares.get(square)
    if (neighbours) neighbours.push(thing)
    else squares.set(square, [thing])
  }
  return Array.from(squares.values(), (neighbours) => {
    const matrices = new Float32Array(16 * neighbours.length)
    const around = new Box3()
    neighbours.forEach((thing, i) => {
      place(thing).toArray(matrices, 16 * i)
      around.expandByPoint(foot.fromArray(matrices, 16 * i + 12))
    })
    const bounds = new Sphere(around.getCenter(new Vector3()), 0)
    for (let i = 12; i < matrices.length; i += 16)
      bounds.radius = Math.max(bounds.radius, bounds.center.distanceTo(foot.fromArray(matrices, i)))
    bounds.radius += reach
    return { bounds, matrices }
  })
}

/** The meshes that draw objects from a certain distance on, in world units. */
interface Level {
  readonly from: number
  readonly meshes: readonly InstancedMesh[]
}

/**
 * Draws instances of the same model on all tiles, such as trees or lamps. Only those that the camera sees are drawn,
 * and distant ones with simpler geometry. It is an `LOD` because the renderer calls `update` of such objects in every
 * render, so that each camera gets the right instances.
 */
export class InSight extends LOD {
  /** The blocks of each tile, with a sphere around all of them. */
  readonly groups = new Map<readonly Block[], Sphere>()
  readonly #levels: readonly { from: number; set: InstanceSet }[]
  readonly #frustum = new Frustum()
  readonly #toPicture = new Matrix4()
  readonly #eye = new Vector3()

  /** `levels`: the nearest first, which must begin at 0. */
  constructor(...levels: readonly Level[]) {
    super()
    this.#levels = levels.map(({ from, meshes }) => ({ from, set: new InstanceSet(meshes) }))
    this.add(...levels.flatMap(({ meshes }) => meshes))
  }

  /** Adds the blocks of a tile. To remove them, delete them from `groups`. */
  addBlocks(blocks: readonly Block[]): void {
    const around = new Sphere()
    for (const { bounds } of blocks) around.union(bounds)
    this.groups.set(blocks, around)
  }

  override update(camera: Camera): void {
    this.#toPicture.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse).multiply(this.matrixWorld)
    this.#frustum.setFromProjectionMatrix(this.#toPicture, camera.coordinateSystem, camera.reversedDepth)
    this.worldToLocal(this.#eye.setFromMatrixPosition(camera.matrixWorld))
    for (const { set } of this.#levels) set.begin()
    for (const [blocks, around] of this.groups) {
      if (!this.#frustum.intersectsSphere(around)) continue
      for (const block of blocks) if (this.#frustum.intersectsSphere(block.bounds)) this.#setFor(block).show(block)
    }
    for (const { set } of this.#levels) set.end()
  }

  #setFor({ bounds: { center, radius } }: Block): InstanceSet {
    const distance = center.distanceTo(this.#eye) - radius
    let { set } = this.#levels[0]
    for (const level of this.#levels) if (distance > level.from) set = level.set
    return set
  }

  override dispose(): void {
    this.removeFromParent()
    for (const { set } of this.#levels) set.dispose()
  }
}

/**
 * Instanced meshes that draw all objects of the visible blocks. The instances are written again when the visible blocks
 * change.
 */
class InstanceSet {
  readonly #shown: Block[] = []
  #count = 0
  #changed = false

  constructor(readonly meshes: readonly InstancedMesh[]) {
    for (const mesh of meshes) mesh.frustumCulled = mesh.visible = false // nothing is shown yet
    this.#makeRoom(1024)
  }

  begin(): void {
    this.#count = 0
    this.#changed = false
  }

  show(block: Block): void {
    if (this.#shown[this.#count] !== block) this.#changed = true
    this.#shown[this.#count++] = block
  }

  end(): void {
    if (!this.#changed && this.#count === this.#shown.length) return
    this.#shown.length = this.#count
    const length = this.#shown.reduce((sum, { matrices }) => sum + matrices.length, 0)
    const [{ instanceMatrix }] = this.meshes
    if (length > instanceMatrix.array.length) this.#makeRoom((1.5 * length) / 16)
    this.#write(length)
  }

  dispose(): void {
    for (const mesh of this.meshes) mesh.dispose()
  }

  #write(length: number): void {
    const [{ instanceMatrix }] = this.meshes
    let end = 0
    for (const { matrices } of this.#shown) {
      instanceMatrix.array.set(matrices, end)
      end += matrices.length
    }
    instanceMatrix.clearUpdateRanges()
    instanceMatrix.addUpdateRange(0, length)
    instanceMatrix.needsUpdate = true
    for (const mesh of this.meshes) {
      mesh.count = length / 16
      mesh.visible = length > 0
    }
  }

  /** Allocates a buffer for the matrices of so many instances, which all meshes share. */
  #makeRoom(things: number): void {
    const places = new InstancedBufferAttribute(new Float32Array(16 * Math.ceil(things)), 16).setUsage(DynamicDrawUsage)
    for (const mesh of this.meshes) {
      mesh.dispose() // frees the old buffer on the graphics card
      mesh.instanceMatrix = places
    }
  }
}
