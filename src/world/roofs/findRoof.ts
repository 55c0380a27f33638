import { Box3, Matrix3, type Mesh, type Object3D, Raycaster, Vector3 } from 'three'
import { isMesh } from '@/core/threeKinds'

type Built = { readonly container: Object3D | null }

/** World units. */
const query = {
  /** The ray begins so far above the height that is asked for. */
  topMargin: 35,
  /** Roofs count whose height is less than so far above it (negative), and less than so far below. */
  bandBelow: -15,
  bandAbove: 22,
  /** Steeper is no roof: 1 is flat, 0 a wall. */
  minNormalY: 0.45,
  /** Only handed on. */
  ringRadius: 16,
  /** Above the foot of the mesh. */
  minRoofHeight: 0,
  /** Where to look; else among all buildings at that place. */
  candidateMeshes: null as readonly Mesh[] | null,
}
export type RoofQuery = Partial<typeof query>

export interface RoofUnder {
  x: number
  z: number
  roofY: number
  r: number
  /** From the roof up to the height that was asked for. */
  dy: number
  roofHeight: number
}

const ray = new Raycaster(new Vector3(), new Vector3(0, -1, 0))
const toWorld = new Matrix3()
const normal = new Vector3()
const box = new Box3()
const meshesBelow: Mesh[] = []
const meshesAhead: Mesh[] = []

/** The topmost roof near the height `y`. */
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

/** How far the roof goes on in a direction of length 1, over what stands on it and steps that are no cliffs. */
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

/** Fills the list anew. */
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

/** The same box each time. */
function worldBox({ geometry, matrixWorld }: Mesh): Box3 {
  if (!geometry.boundingBox) geometry.computeBoundingBox()
  return geometry.boundingBox ? box.copy(geometry.boundingBox).applyMatrix4(matrixWorld) : box.makeEmpty()
}
