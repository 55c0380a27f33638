import {
  type BufferGeometry,
  type Camera,
  DynamicDrawUsage,
  Frustum,
  InstancedBufferAttribute,
  InstancedMesh,
  LOD,
  type Material,
  Matrix4,
  type Sphere,
  Vector3,
} from 'three'

/** Trees that stand together. They are drawn or left out as a whole. */
export interface TreeBlock {
  /** Around all of them, in the city's frame. */
  readonly bounds: Sphere
  /** 16 numbers for each tree. */
  readonly matrices: Float32Array
}

export interface TreeShapes {
  trunk: BufferGeometry
  canopy: BufferGeometry
  /** A crown of which nobody sees more than a few pixels. */
  distantCanopy: BufferGeometry
}

/** From this distance on a crown is under seven pixels wide, and its trunk under one. World units. */
const DISTANT = 700

/**
 * Draws all trees of the city that a camera sees, in three draw calls. The renderer calls `update` of such an object in
 * each picture, so that every camera gets its own trees.
 */
export class TreesInSight extends LOD {
  readonly groves = new Set<readonly TreeBlock[]>()
  readonly #near: Planting
  readonly #distant: Planting
  readonly #frustum = new Frustum()
  readonly #toPicture = new Matrix4()
  readonly #eye = new Vector3()

  constructor(shapes: TreeShapes, trunkMaterial: Material, canopyMaterial: Material) {
    super()
    const trunks = new InstancedMesh(shapes.trunk, trunkMaterial, 0)
    const canopies = new InstancedMesh(shapes.canopy, canopyMaterial, 0)
    const distantCanopies = new InstancedMesh(shapes.distantCanopy, canopyMaterial, 0)
    this.#near = new Planting([trunks, canopies])
    this.#distant = new Planting([distantCanopies])
    this.add(trunks, canopies, distantCanopies)
  }

  override update(camera: Camera): void {
    this.#toPicture.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse).multiply(this.matrixWorld)
    this.#frustum.setFromProjectionMatrix(this.#toPicture, camera.coordinateSystem, camera.reversedDepth)
    this.worldToLocal(this.#eye.setFromMatrixPosition(camera.matrixWorld))
    this.#near.begin()
    this.#distant.begin()
    for (const blocks of this.groves) {
      for (const block of blocks) {
        if (!this.#frustum.intersectsSphere(block.bounds)) continue
        const isDistant = block.bounds.distanceToPoint(this.#eye) > DISTANT
        ;(isDistant ? this.#distant : this.#near).show(block)
      }
    }
    this.#near.end()
    this.#distant.end()
  }

  override dispose(): void {
    this.removeFromParent()
    this.#near.dispose()
    this.#distant.dispose()
  }
}

/** Meshes with an instance for each tree of the blocks that are shown. They are written anew when the blocks change. */
class Planting {
  readonly #shown: TreeBlock[] = []
  #count = 0
  #changed = false

  constructor(readonly meshes: readonly InstancedMesh[]) {
    for (const mesh of meshes) mesh.frustumCulled = false
    this.#makeRoom(1024)
  }

  begin(): void {
    this.#count = 0
    this.#changed = false
  }

  show(block: TreeBlock): void {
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

  /** All meshes share one list of places. */
  #makeRoom(trees: number): void {
    const places = new InstancedBufferAttribute(new Float32Array(16 * Math.ceil(trees)), 16).setUsage(DynamicDrawUsage)
    for (const mesh of this.meshes) {
      mesh.dispose() // frees the old list on the graphics card
      mesh.instanceMatrix = places
    }
  }
}
