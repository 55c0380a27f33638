import {
  BatchedMesh,
  Box3,
  BufferAttribute,
  type BufferGeometry,
  type Camera,
  Frustum,
  type Material,
  Matrix4,
  Mesh,
  type Raycaster,
  type Scene,
  Sphere,
  type Texture,
  Vector3,
  type WebGLRenderer,
} from 'three'

/** Triangles that stand together: a range of the index. */
export interface Block {
  readonly start: number
  readonly count: number
  readonly bounds: Sphere
}

/**
 * A large mesh of which only those blocks are drawn that the camera sees, in one call. For the renderer it is a batch; but
 * all blocks share the vertices of the one mesh that it takes over, and none has a place of its own.
 */
export class BlockMesh extends BatchedMesh {
  // What the renderer draws: starts in bytes.
  declare _multiDrawStarts: Int32Array
  declare _multiDrawCounts: Int32Array
  declare _multiDrawCount: number
  /** All zeros: every block stands where the mesh does. */
  declare _indirectTexture: Texture
  readonly #blocks: readonly Block[]
  readonly #frustum = new Frustum()
  readonly #toPicture = new Matrix4()

  constructor(mesh: Mesh<BufferGeometry, Material>, edge: number) {
    const blocks = sortByBlock(mesh.geometry, edge)
    super(blocks.length, 0, 0, mesh.material)
    this.#blocks = blocks
    this.addInstance(0)
    this._indirectTexture.needsUpdate = true
    this.geometry = mesh.geometry
    shrinkNormals(this.geometry)
    this.geometry.computeBoundingBox()
    this.boundingBox = this.geometry.boundingBox
    this.boundingSphere = this.boundingBox?.getBoundingSphere(new Sphere()) ?? null
    mesh.matrix.decompose(this.position, this.quaternion, this.scale)
    this.name = mesh.name
    this.layers.mask = mesh.layers.mask
    this.renderOrder = mesh.renderOrder
    this.userData = mesh.userData
  }

  override onBeforeRender(_renderer: WebGLRenderer, _scene: Scene, camera: Camera): void {
    this.#toPicture.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse).multiply(this.matrixWorld)
    this.#frustum.setFromProjectionMatrix(this.#toPicture, camera.coordinateSystem, camera.reversedDepth)
    const bytes = this.geometry.index?.array.BYTES_PER_ELEMENT ?? 0
    this._multiDrawCount = 0
    let end = -1 // of the last piece
    for (const { start, count, bounds } of this.#blocks) {
      if (!this.#frustum.intersectsSphere(bounds)) continue
      // Neighbours in the index make one piece: Firefox draws each with a call of its own.
      if (start === end) this._multiDrawCounts[this._multiDrawCount - 1] += count
      else {
        this._multiDrawStarts[this._multiDrawCount] = bytes * start
        this._multiDrawCounts[this._multiDrawCount++] = count
      }
      end = start + count
    }
  }

  override raycast(caster: Raycaster, hits: Parameters<Mesh['raycast']>[1]): void {
    const ray = caster.ray.clone().applyMatrix4(this.matrixWorld.clone().invert())
    for (const { start, count, bounds } of this.#blocks) {
      if (!ray.intersectsSphere(bounds)) continue
      this.geometry.setDrawRange(start, count)
      Mesh.prototype.raycast.call(this, caster, hits)
    }
    this.geometry.setDrawRange(0, Number.POSITIVE_INFINITY)
  }
}

/** Directions need no more than eight bits. The fourth byte only fills the word. */
function shrinkNormals(geometry: BufferGeometry): void {
  const { normal } = geometry.attributes
  if (!(normal?.array instanceof Float32Array)) return
  const bytes = new Int8Array(4 * normal.count)
  for (let i = 0; i < normal.count; i++) {
    bytes[4 * i] = Math.round(127 * normal.getX(i))
    bytes[4 * i + 1] = Math.round(127 * normal.getY(i))
    bytes[4 * i + 2] = Math.round(127 * normal.getZ(i))
  }
  geometry.setAttribute('normal', new BufferAttribute(bytes, 4, true))
}

/** Puts triangles into the order of their squares, as seen from above. Each goes where its first corner stands. */
function sortByBlock(geometry: BufferGeometry, edge: number): Block[] {
  const { position } = geometry.attributes
  const corners = geometry.index?.array ?? Uint32Array.from({ length: position.count }, (_, i) => i)
  const squares = new Map<number, number>() // to numbers from 0 on, in the order in which they appear
  const counts: number[] = []
  const squareOf = new Uint16Array(corners.length / 3)
  for (let t = 0; t < squareOf.length; t++) {
    const first = corners[3 * t]
    const place = 4096 * Math.floor(position.getX(first) / edge) + Math.floor(position.getZ(first) / edge)
    let square = squares.get(place)
    if (square === undefined) {
      square = counts.length
      squares.set(place, square)
      counts.push(0)
    }
    squareOf[t] = square
    counts[square] += 3
  }
  let end = 0
  const next = counts.map((count) => {
    end += count
    return end - count
  })
  const blocks = counts.map((count, i): Block => ({ start: next[i], count, bounds: new Sphere() }))
  const sorted = new (position.count < 65_536 ? Uint16Array : Uint32Array)(corners.length)
  for (let t = 0; t < squareOf.length; t++) {
    for (let k = 0; k < 3; k++) sorted[next[squareOf[t]]++] = corners[3 * t + k]
  }
  geometry.setIndex(new BufferAttribute(sorted, 1))
  const [box, corner] = [new Box3(), new Vector3()]
  for (const { start, count, bounds } of blocks) {
    box.makeEmpty()
    for (let i = start; i < start + count; i++) box.expandByPoint(corner.fromBufferAttribute(position, sorted[i]))
    box.getBoundingSphere(bounds)
  }
  return blocks
}
