/*
 * Turns the building meshes below a scene object into solid shapes in world space, with any
 * raising of the city subtracted. Depending on the settings and the width of a mesh, its triangles
 * feed a wall collector, its vertices are sorted into bins, or it becomes a single box. Walls and
 * binned boxes gather over all meshes and are merged only after the last one, into the same list
 * that plain boxes enter directly. Long loops run in chunks, and a refusal between two chunks
 * discards everything found so far.
 */
import { Box3, type BufferGeometry, Matrix4, type Mesh, type Object3D, Vector3 } from 'three'
import { isMesh } from '@/core/threeKinds'
import type { TileTurn } from '../tileSection'
import { Bins, topShare } from './Bins'
import type { BuildingForcefield } from './BuildingForcefield'
import { Facades } from './Facades'
import type { ForcefieldConfig } from './forcefieldConfig'

/** Number of vertices or triangles that are processed between two calls of `yieldFn`. */
export const FORCEFIELD_YIELD_INTERVAL = 16384

export interface Extraction {
  rootObject: Object3D
  config: ForcefieldConfig
  isBuildingMesh(mesh: Mesh): boolean
  /** How far a dive has raised the city. */
  forcefieldYOffset?: number
  /** Whether to also return the heights of buildings, from `minCollectHeight` up. */
  collectHeights?: boolean
  minCollectHeight?: number
  /**
   * Awaited between chunks. A false result abandons the whole extraction, while null lets the work
   * run without pauses.
   */
  yieldFn?: TileTurn | null
}

/** Result of the search for solid shapes. `completed` is false if the tile was removed meanwhile. */
export type ExtractionResult =
  | { completed: true; circles: BuildingForcefield[]; buildingHeights: number[] | null }
  | { completed: false; circles: null; buildingHeights: null }

const STOPPED: ExtractionResult = { completed: false, circles: null, buildingHeights: null }

/** Finds the solid shapes of a tile. */
export async function computeBuildingForcefields({
  rootObject,
  config,
  isBuildingMesh,
  forcefieldYOffset: raised = 0,
  collectHeights = false,
  minCollectHeight = 0,
  yieldFn = null,
}: Extraction): Promise<ExtractionResult> {
  const heights: number[] = []
  const fields: BuildingForcefield[] = []
  const facades = new Facades(config, raised)
  const boxes = new Boxes(config, fields)

  for (const { geometry, matrix } of findMeshes(rootObject, isBuildingMesh)) {
    const size = measure(geometry, matrix)
    if (!size) continue
    // Heights are recorded before the filters below, so a building 6.9 high is listed although
    // `minHeight` of 7 denies it a shape.
    if (collectHeights && size.y >= minCollectHeight) heights.push(size.y)
    if (!config.enabled || size.y < config.minHeight) continue

    const isWide = Math.max(size.x, size.z) > config.maxBoxFootprint
    if (!config.facadeSegments && !(isWide && geometry.hasAttribute('position'))) {
      if (Math.max(size.x, size.z) > config.maxFootprint) continue
      const box = boxAround(geometry, matrix, size, config, raised)
      if (box.r >= config.minRadius) boxes.add(box)
      continue
    }
    // Checked before the vertices are transformed, so a huge mesh costs nothing more than its
    // measurement.
    if (!config.facadeSegments && Math.max(size.x, size.z) > config.largeMeshMaxFootprint) continue

    const corners = await worldCorners(geometry, matrix, yieldFn)
    if (!corners) return STOPPED
    const index = geometry.index?.array ?? null
    // An index has three entries per triangle. Without one, each triangle takes nine coordinates.
    // Rounding down ignores an incomplete last triangle.
    const triangles = Math.floor((index ?? corners).length / (index ? 3 : 9))
    if (config.facadeSegments) {
      if (!(await inTurns(triangles, yieldFn, (from, to) => facades.add(corners, index, from, to)))) return STOPPED
      continue
    }
    // New for each mesh, so that the vertices of one building don't count towards the bins of
    // another.
    const bins = new Bins(config)
    const vertices = corners.length / 3
    if (!(await inTurns(vertices, yieldFn, (from, to) => bins.addCorners(corners, from, to)))) return STOPPED
    // Corners alone miss the cells that a large face spans between them, so masks need the
    // triangles too.
    const cover = (from: number, to: number) => bins.addTriangles(corners, index, from, to)
    if (bins.masked && !(await inTurns(triangles, yieldFn, cover))) return STOPPED
    for (const field of bins.toFields(raised)) boxes.add(field)
  }

  fields.push(...facades.merge(), ...boxes.merged())
  // `yMax` is free of the raise here, so a dive doesn't change which shapes are kept. A top
  // exactly at the limit stays.
  const circles = fields.filter(({ yMax }) => !(yMax < config.minReachableYMax))
  return { completed: true, circles, buildingHeights: collectHeights ? heights : null }
}

/**
 * The building meshes of a tile in scene order, with copies of their world matrices, because a dive may raise the city
 * while they are processed.
 */
export function findMeshes(root: Object3D, isBuildingMesh: (mesh: Mesh) => boolean) {
  // Matrices are otherwise refreshed when a scene is rendered, and a newly built group never was.
  // Parents are included, because the root may itself be placed inside something.
  root.updateWorldMatrix(true, true)
  const found: { geometry: BufferGeometry; matrix: Matrix4 }[] = []
  root.traverse((mesh) => {
    if (isMesh(mesh) && isBuildingMesh(mesh)) {
      found.push({ geometry: mesh.geometry, matrix: new Matrix4().copy(mesh.matrixWorld) })
    }
  })
  return found
}

/** The size of a mesh in world units, without regard to its rotation. */
function measure(geometry: BufferGeometry, matrix: Matrix4): Vector3 | null {
  if (!geometry.boundingBox) geometry.computeBoundingBox()
  if (!geometry.boundingBox) return null
  const size = geometry.boundingBox.getSize(new Vector3())
  // The scale is read from the lengths of the matrix columns, so a mesh 20 wide at scale 2
  // measures 40 however it is turned.
  return size.multiply(new Vector3().setFromMatrixScale(matrix))
}

/** Processes the range from 0 to `count` in chunks. Returns false if the tile was removed meanwhile. */
async function inTurns(count: number, turn: TileTurn | null, work: (from: number, to: number) => void) {
  // A count of 40000 runs as 0 to 16384, to 32768 and to 40000, with a wait before the second and
  // third chunk. A count of 0 succeeds without any work.
  for (let from = 0; from < count; from += FORCEFIELD_YIELD_INTERVAL) {
    if (from > 0 && turn && !(await turn())) return false
    work(from, Math.min(count, from + FORCEFIELD_YIELD_INTERVAL))
  }
  return true
}

/**
 * Returns x, y and z of each vertex in one flat array of doubles, or null if stopped. A geometry
 * without positions gives an empty array, and the transform is then never called.
 */
export async function worldCorners(geometry: BufferGeometry, matrix: Matrix4, turn: TileTurn | null) {
  const positions = geometry.getAttribute('position')
  const corners = new Float64Array(3 * (positions?.count ?? 0))
  const m = matrix.elements
  const transform = (from: number, to: number) => {
    for (let i = from; i < to; i++) {
      // The getters also read interleaved attributes, whose raw array holds other data between the
      // positions.
      const [x, y, z] = [positions.getX(i), positions.getY(i), positions.getZ(i)]
      corners[3 * i] = m[0] * x + m[4] * y + m[8] * z + m[12]
      corners[3 * i + 1] = m[1] * x + m[5] * y + m[9] * z + m[13]
      corners[3 * i + 2] = m[2] * x + m[6] * y + m[10] * z + m[14]
    }
  }
  return (await inTurns(corners.length / 3, turn, transform)) ? corners : null
}

/**
 * A footprint of 20 by 40 with padding 0.5 gives half sizes 10.5 and 20.5, `r` 22.86 and `broadR`
 * 23.03. Beyond `maxBoxFootprint` the half sizes are null, which makes it a circle whose `broadR`
 * equals `r`.
 */
function boxAround(
  geometry: BufferGeometry,
  matrix: Matrix4,
  { x: width, y: height, z: depth }: Vector3,
  config: ForcefieldConfig,
  raised: number,
): BuildingForcefield {
  const { padding, maxRadius, maxBoxFootprint, maxBoxHalfExtent } = config
  const center = (geometry.boundingBox ?? new Box3()).getCenter(new Vector3()).applyMatrix4(matrix)
  const yMin = center.y - height / 2 - raised
  const r = Math.min(maxRadius, Math.hypot(width, depth) / 2 + padding)
  const isBox = Math.max(width, depth) <= maxBoxFootprint
  const halfX = isBox ? Math.min(width / 2 + padding, maxBoxHalfExtent) : null
  const halfZ = isBox ? Math.min(depth / 2 + padding, maxBoxHalfExtent) : null
  return {
    x: center.x,
    z: center.z,
    r,
    halfX,
    halfZ,
    broadR: halfX !== null && halfZ !== null ? Math.hypot(halfX, halfZ) : r,
    yMin,
    yMax: yMin + height * topShare(config),
  }
}

/** Collects boxes. With `useBinning` all boxes in a small cell are merged into one circle. */
class Boxes {
  /**
   * `x` and `z` of a cell are sums until `merged` divides them by `count`.
   */
  readonly #cells = new Map<string, BuildingForcefield & { count: number }>()

  constructor(
    readonly config: ForcefieldConfig,
    readonly out: BuildingForcefield[],
  ) {}

  add(field: BuildingForcefield): void {
    const { useBinning, binSize } = this.config
    if (!useBinning) {
      this.out.push(field)
      return
    }
    // Rounding down keeps cells equally large on both sides of zero: with a size of 14, x = 4
    // falls in cell 0 and x = -1 in cell -1.
    const key = `${Math.floor(field.x / binSize)},${Math.floor(field.z / binSize)}`
    const { x, z, r, broadR, yMin, yMax } = field
    const cell = this.#cells.get(key)
    if (!cell) {
      this.#cells.set(key, { x, z, r, halfX: null, halfZ: null, broadR, yMin, yMax, count: 1 })
      return
    }
    cell.x += x
    cell.z += z
    cell.count++
    cell.r = Math.max(cell.r, r)
    cell.broadR = Math.max(cell.broadR, broadR)
    cell.yMin = Math.min(cell.yMin, yMin)
    cell.yMax = Math.max(cell.yMax, yMax)
  }

  merged(): BuildingForcefield[] {
    // Centres at x = 0 and x = 4 give 2. The map is empty without `useBinning`, so nothing is
    // added twice.
    return Array.from(this.#cells.values(), ({ count, ...cell }) => ({ ...cell, x: cell.x / count, z: cell.z / count }))
  }
}
