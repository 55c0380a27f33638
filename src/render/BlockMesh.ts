import {
  BatchedMesh,
  Box3,
  BufferAttribute,
  type BufferGeometry,
  type Camera,
  Frustum,
  type InterleavedBufferAttribute,
  type Material,
  Matrix4,
  Mesh,
  type Object3D,
  type Raycaster,
  type Scene,
  Sphere,
  type Texture,
  type WebGLRenderer,
} from 'three'
import { deinterleaveGeometry, mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js'

/** Part of an index: its first element and their number. */
interface Range {
  readonly start: number
  readonly count: number
}

/** Triangles that are close together: a range of the index that is drawn or skipped as a whole. */
export interface Block extends Range {
  readonly bounds: Sphere
  /** The mesh from which the triangles come. They are skipped while it is invisible. */
  readonly source?: { readonly visible: boolean }
}

/**
 * A large mesh of which only those blocks are drawn that the camera sees, in a single draw call. To the renderer it is
 * a `BatchedMesh`, but all blocks share the vertices of the mesh that it replaces, and have no transforms of their own.
 */
export class BlockMesh extends BatchedMesh {
  // Ranges of the index that the renderer draws. Starts are in bytes.
  declare _multiDrawStarts: Int32Array
  declare _multiDrawCounts: Int32Array
  declare _multiDrawCount: number
  /** All zeros, so that every block uses the transform of the mesh. */
  declare _indirectTexture: Texture
  readonly #blocks: readonly Block[]
  readonly #frustum = new Frustum()
  readonly #toPicture = new Matrix4()

  constructor(mesh: Mesh<BufferGeometry, Material>, blocks: readonly Block[]) {
    super(blocks.length, 0, 0, mesh.material)
    this.#blocks = blocks
    this.addInstance(0)
    this._indirectTexture.needsUpdate = true
    this.geometry = mesh.geometry
    if (!this.geometry.boundingBox) this.geometry.computeBoundingBox()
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
    let end = -1 // end of the last range
    for (const { start, count, bounds, source } of this.#blocks) {
      if (source?.visible === false || !this.#frustum.intersectsSphere(bounds)) continue
      // Adjacent ranges are merged, because Firefox needs a draw call for each range.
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
    for (const { start, count, bounds, source } of this.#blocks) {
      if (source?.visible === false || !ray.intersectsSphere(bounds)) continue
      this.geometry.setDrawRange(start, count)
      Mesh.prototype.raycast.call(this, caster, hits)
    }
    this.geometry.setDrawRange(0, Number.POSITIVE_INFINITY)
  }
}

type Part = Mesh<BufferGeometry, Material>

/**
 * Replaces meshes that share a material by a single `BlockMesh`, which needs one draw call. `root` must contain the
 * meshes and gets the new one. The old ones are removed from the scene, but their `visible` still shows or hides their
 * part.
 */
export function joinMeshes(root: Object3D, meshes: readonly Part[]): void {
  const shapes = shapesIn(root, meshes)
  let start = 0
  const blocks = shapes.map((geometry, i): Block => {
    geometry.computeBoundingSphere()
    const { index, boundingSphere } = geometry as { index: BufferAttribute; boundingSphere: Sphere }
    start += index.count
    return { start: start - index.count, count: index.count, bounds: boundingSphere, source: meshes[i] }
  })
  const joined = new Mesh(mergeGeometries(shapes), meshes[0].material)
  joined.layers.mask = meshes[0].layers.mask
  joined.userData = meshes[0].userData
  for (const mesh of meshes) {
    mesh.removeFromParent()
    mesh.geometry = joined.geometry
  }
  root.add(new BlockMesh(joined, blocks))
}

/**
 * Merges meshes that share a material into the first of them, which is moved to `root`. Unlike `joinMeshes` it draws
 * them always as a whole, in the given order.
 */
export function mergeMeshes(root: Object3D, meshes: readonly Part[]): void {
  const [first, ...others] = meshes
  const geometry = mergeGeometries(shapesIn(root, meshes))
  for (const mesh of others) mesh.removeFromParent()
  root.add(first)
  first.geometry = geometry
  first.position.set(0, 0, 0)
  first.quaternion.identity()
  first.scale.setScalar(1)
}

/** The geometries of the meshes in the coordinates of `root`, all with an index and without interleaving. */
function shapesIn(root: Object3D, meshes: readonly Part[]): BufferGeometry[] {
  root.updateWorldMatrix(true, true)
  const toRoot = root.matrixWorld.clone().invert()
  return meshes.map(({ geometry, matrixWorld }) => {
    const place = toRoot.clone().multiply(matrixWorld)
    const shape = place.equals(STAYS) ? geometry : geometry.clone().applyMatrix4(place)
    deinterleaveGeometry(shape) // small meshes are interleaved in files
    if (!shape.index) shape.setIndex([...Array(shape.attributes.position.count).keys()])
    return shape
  })
}

const STAYS = new Matrix4()

/**
 * Converts normals to eight bits per component, which is enough for walls and roofs. A fourth byte only fills the word.
 */
export function shrinkNormals(geometry: BufferGeometry): void {
  const { normal } = geometry.attributes
  if (!(normal?.array instanceof Float32Array)) return
  const { numbers, stride, offset } = rawNumbers(normal)
  const bytes = new Int8Array(4 * normal.count)
  for (let i = 0, from = offset; i < bytes.length; i += 4, from += stride) {
    bytes[i] = toByte(numbers[from])
    bytes[i + 1] = toByte(numbers[from + 1])
    bytes[i + 2] = toByte(numbers[from + 2])
  }
  geometry.setAttribute('normal', new BufferAttribute(bytes, 4, true))
}

/** Converts a number from -1 to 1 to a signed byte. `Math.round` would take ten times as long. */
const toByte = (share: number) => ((127 * share + 127.5) | 0) - 127

/**
 * Sorts the triangles of a geometry by squares of ground, `edge` wide, in which their first corner lies. Returns the range
 * of the index for each square.
 */
export function sortByBlock(geometry: BufferGeometry, edge: number): Range[] {
  const { position } = geometry.attributes
  const { numbers: places, stride, offset } = rawNumbers(position)
  const corners = geometry.index?.array ?? Uint32Array.from({ length: position.count }, (_, i) => i)
  const squares = new Map<number, number>() // the number of each square, in order of appearance
  const counts: number[] = []
  const squareOf = new Uint16Array(corners.length / 3)
  let place = Number.NaN
  let square = 0
  for (let t = 0; t < squareOf.length; t++) {
    const first = offset + stride * corners[3 * t]
    const own = 4096 * Math.floor(places[first] / edge) + Math.floor(places[first + 2] / edge)
    if (own !== place) {
      place = own
      square = squares.get(place) ?? counts.push(0) - 1
      squares.set(place, square)
    }
    squareOf[t] = square
    counts[square] += 3
  }
  let end = 0
  const next = Uint32Array.from(counts, (count) => {
    end += count
    return end - count
  })
  const starts = next.slice()
  const sorted = new (position.count < 65_536 ? Uint16Array : Uint32Array)(corners.length)
  for (let t = 0, i = 0; t < squareOf.length; t++) {
    const square = squareOf[t]
    for (const end = i + 3; i < end; i++) sorted[next[square]++] = corners[i]
  }
  geometry.setIndex(new BufferAttribute(sorted, 1))
  return counts.map((count, i) => ({ start: starts[i], count }))
}

/** Creates a block for each range of the index. Also sets the bounding box of the geometry. */
export function measureBlocks(geometry: BufferGeometry, ranges: readonly Range[]): Block[] {
  const { numbers: places, stride, offset } = rawNumbers(geometry.attributes.position)
  const corners = geometry.index?.array ?? []
  const all = new Box3()
  const blocks = ranges.map(({ start, count }) => {
    const { min, max } = new Box3()
    for (let i = start; i < start + count; i++) {
      const at = offset + stride * corners[i]
      const x = places[at]
      const y = places[at + 1]
      const z = places[at + 2]
      if (x < min.x) min.x = x
      if (y < min.y) min.y = y
      if (z < min.z) min.z = z
      if (x > max.x) max.x = x
      if (y > max.y) max.y = y
      if (z > max.z) max.z = z
    }
    const box = new Box3(min, max)
    all.union(box)
    return { start, count, bounds: box.getBoundingSphere(new Sphere()) }
  })
  geometry.boundingBox = all
  return blocks
}

/**
 * The array behind an attribute. The values of a vertex begin at `offset + stride * vertex`. A tile has 100,000
 * vertices, and a call of `getX` for each would take longer than all other work.
 */
function rawNumbers(attribute: BufferAttribute | InterleavedBufferAttribute) {
  if (!('data' in attribute)) return { numbers: attribute.array, stride: attribute.itemSize, offset: 0 }
  return { numbers: attribute.data.array, stride: attribute.data.stride, offset: attribute.offset }
}
