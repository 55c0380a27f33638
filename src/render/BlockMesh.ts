import {
  BatchedMesh,
  Box3,
  BufferAttribute,
  type BufferGeometry,
  type Camera,
  DataTexture,
  FloatType,
  Frustum,
  type InterleavedBufferAttribute,
  type Material,
  Matrix4,
  Mesh,
  type Object3D,
  type Raycaster,
  RedIntegerFormat,
  RGBAFormat,
  type Scene,
  Sphere,
  type Texture,
  UnsignedIntType,
  Vector3,
  type WebGLRenderer,
} from 'three'
import { deinterleaveGeometry, mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js'
import type { DividedTriangles, Triangles, VertexNumbers } from './divideTriangles'

/** Triangles that are close together: a range of the index that is drawn or skipped as a whole. */
export interface Block {
  /** Position of the first corner in the index. */
  readonly start: number
  /** Number of corners. */
  readonly count: number
  readonly bounds: Sphere
  /** The mesh from which the triangles come. They are skipped while it is invisible. */
  readonly source?: { readonly visible: boolean }
}

/**
 * The texture from which a `BatchedMesh` reads the transforms of its parts. It has only one, which changes nothing. Its
 * pixels are the columns of the matrix.
 */
const transforms = new DataTexture(new Float32Array(new Matrix4().elements), 4, 1, RGBAFormat, FloatType)
/** The texture with the number of each block's transform, which is always 0. */
const transformNumbers = new DataTexture(new Uint32Array(2048), 2048, 1, RedIntegerFormat, UnsignedIntType)
transforms.needsUpdate = transformNumbers.needsUpdate = true

/** How far the camera moves until the blocks are sorted again, in world units. */
const SORT_STEP = 50
const eye = new Vector3()

/**
 * A large mesh of which only those blocks are drawn that the camera sees, in a single draw call, the nearest first. To
 * the renderer it is a `BatchedMesh`, but all blocks share the vertices of the mesh that it replaces, and have no
 * transforms of their own.
 */
export class BlockMesh extends BatchedMesh {
  // Ranges of the index that the renderer draws. Starts are in bytes.
  declare _multiDrawStarts: Int32Array
  declare _multiDrawCounts: Int32Array
  declare _multiDrawCount: number
  declare _matricesTexture: Texture | null
  declare _indirectTexture: Texture | null
  readonly #blocks: Block[]
  readonly #sortedFor = new Vector3(Number.POSITIVE_INFINITY)
  readonly #frustum = new Frustum()
  readonly #toPicture = new Matrix4()

  constructor(mesh: Mesh<BufferGeometry, Material>, blocks: readonly Block[]) {
    super(blocks.length, 0, 0, mesh.material)
    this.#blocks = [...blocks]
    this._matricesTexture = transforms
    this._indirectTexture = transformNumbers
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
    this.#sort(camera)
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

  /**
   * Puts near blocks first: the graphics card then needn't compute the colours of what they hide. Blocks at about the
   * same distance keep their order, so that adjacent ranges can still be merged.
   */
  #sort(camera: Camera): void {
    eye.setFromMatrixPosition(camera.matrixWorld)
    if (this.#sortedFor.distanceTo(eye) < SORT_STEP) return
    this.#sortedFor.copy(eye)
    this.worldToLocal(eye)
    const ring = ({ bounds }: Block) => Math.round(Math.log2(bounds.center.distanceToSquared(eye)))
    this.#blocks.sort((a, b) => ring(a) - ring(b) || a.start - b.start)
  }

  /** Disposes of the geometry too, but not of the textures that all meshes share. */
  override dispose(): void {
    this.geometry.dispose()
    this.dispatchEvent({ type: 'dispose' })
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

/** The triangles of a geometry, for `divideTriangles`. They share the memory of its attributes. */
export function trianglesOf({ attributes, index }: BufferGeometry): Triangles {
  const { position, normal } = attributes
  return {
    positions: numbersOf(position),
    normals: normal?.array instanceof Float32Array ? numbersOf(normal) : null,
    count: position.count,
    index: index?.array ?? null,
  }
}

const numbersOf = (attribute: BufferAttribute | InterleavedBufferAttribute): VertexNumbers =>
  'data' in attribute
    ? { array: attribute.data.array, stride: attribute.data.stride, offset: attribute.offset }
    : { array: attribute.array, stride: attribute.itemSize, offset: 0 }

/** Gives a geometry its divided triangles, and returns their blocks for a `BlockMesh`. */
export function applyDivision(geometry: BufferGeometry, { index, normals, blocks }: DividedTriangles): Block[] {
  geometry.setIndex(new BufferAttribute(index, 1))
  if (normals) geometry.setAttribute('normal', new BufferAttribute(normals, 4, true))
  geometry.boundingBox = new Box3()
  return blocks.map(({ start, count, min, max }) => {
    const box = new Box3(new Vector3(...min), new Vector3(...max))
    geometry.boundingBox?.union(box)
    return { start, count, bounds: box.getBoundingSphere(new Sphere()) }
  })
}
