import { Box3, Matrix3, type Mesh, type Object3D, Raycaster, Vector3 } from 'three'
import { isMesh } from '@/core/threeKinds'

type Built = { readonly container: Object3D | null }

/** Default options of `getRoofUnder`. Lengths are world units. */
const query = {
  /** Distance above the requested height at which the ray begins. */
  topMargin: 35,
  /** Smallest `dy` of a roof. Negative: the roof may be a little above the requested height. */
  bandBelow: -15,
  /** Largest `dy` of a roof: how far it may be below the requested height. */
  bandAbove: 22,
  /** Smallest y of a roof's normal: 1 is flat, 0 a wall. Steeper faces are ignored. */
  minNormalY: 0.45,
  /** Returned as `r` of the result. */
  ringRadius: 16,
  /** Least height of a roof above the lowest point of its mesh. */
  minRoofHeight: 0,
  /** Meshes to search. By default all buildings at the position are searched. */
  candidateMeshes: null as readonly Mesh[] | null,
}
export type RoofQuery = Partial<typeof query>

export interface RoofUnder {
  x: number
  z: number
  roofY: number
  r: number
  /** The requested height minus the height of the roof. */
  dy: number
  roofHeight: number
}

const ray = new Raycaster(new Vector3(), new Vector3(0, -1, 0))
const toWorld = new Matrix3()
const normal = new Vector3()
const box = new Box3()
const meshesBelow: Mesh[] = []
const meshesAhead: Mesh[] = []

/** The topmost roof at a position whose height is close to `y`, or null. */
export function getRoofUnder(city: Built, x: number, z: number, y: number, options: RoofQuery = {}): RoofUnder | null {
  const { topMargin, bandBelow, bandAbove, minNormalY, ringRadius, minRoofHeight, candidateMeshes } = {
    ...query,
    ...options,
  }
  if (!city.container) return null
  ray.ray.origin.set(x, y + topMargin, z)
  ray.far = topMargin + bandAbove + 5
  const meshes = candidateMeshes ?? buildingsWithin(city.container, x, z, x, z, meshesBelow)
  for (const { point, face, object } of ray.intersectObjects(meshes as Mesh[], false)) {
    const dy = y - point.y
    if (dy < bandBelow || dy > bandAbove) continue
    const roofHeight = minRoofHeight > 0 ? point.y - worldBox(object as Mesh).min.y : Number.POSITIVE_INFINITY
    if (roofHeight < minRoofHeight) continue
    if (face && normal.copy(face.normal).applyNormalMatrix(toWorld.getNormalMatrix(object.matrixWorld)).y < minNormalY)
      continue
    return { x, z, roofY: point.y, r: ringRadius, dy, roofHeight }
  }
  return null
}

const march = { step: 3, maxMarch: 90, tol: 12 }

/**
 * The last point of a roof in the direction (`dirX`, `dirZ`), which must have the length 1. Small steps and objects on
 * the roof don't end it.
 */
export function findRoofEdge(
  city: Built,
  x: number,
  z: number,
  roofY: number,
  dirX: number,
  dirZ: number,
  options: Partial<typeof march> = {},
): { x: number; z: number; roofY: number } {
  const { step, maxMarch, tol } = { ...march, ...options }
  const edge = { x, z, roofY }
  if (!city.container) return edge
  const [endX, endZ] = [x + dirX * maxMarch, z + dirZ * maxMarch]
  const [minX, maxX] = [Math.min(x, endX) - tol, Math.max(x, endX) + tol]
  const [minZ, maxZ] = [Math.min(z, endZ) - tol, Math.max(z, endZ) + tol]
  const candidateMeshes = buildingsWithin(city.container, minX, minZ, maxX, maxZ, meshesAhead)
  const near = { topMargin: 30, bandBelow: -tol, bandAbove: tol, ringRadius: 0, candidateMeshes }
  for (let d = step; d <= maxMarch; d += step) {
    const roof = getRoofUnder(city, x + dirX * d, z + dirZ * d, roofY + 5, near)
    if (!roof || Math.abs(roof.roofY - roofY) > tol) break
    edge.x = roof.x
    edge.z = roof.z
  }
  return edge
}

/** Writes all buildings whose bounding box touches a rectangle to `out`, in place of its old content. */
function buildingsWithin(
  container: Object3D,
  minX: number,
  minZ: number,
  maxX: number,
  maxZ: number,
  out: Mesh[],
): readonly Mesh[] {
  out.length = 0
  container.updateWorldMatrix(true, true)
  container.traverseVisible((mesh) => {
    if (!isMesh(mesh) || mesh.userData.cityMaterialType !== 'building') return
    const { min, max } = worldBox(mesh)
    if (min.x <= maxX && max.x >= minX && min.z <= maxZ && max.z >= minZ) out.push(mesh)
  })
  return out
}

/** Bounding box of a mesh in the world. Every call returns the same object. */
function worldBox({ geometry, matrixWorld }: Mesh): Box3 {
  if (!geometry.boundingBox) geometry.computeBoundingBox()
  return geometry.boundingBox ? box.copy(geometry.boundingBox).applyMatrix4(matrixWorld) : box.makeEmpty()
}
