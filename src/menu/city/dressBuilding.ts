import type { Material, Mesh } from 'three'
import type { createCityUniforms } from './cityUniforms'

type Heights = Pick<ReturnType<typeof createCityUniforms>, 'heightMin' | 'heightMax'>

/** Attributes that the shaders of cities need. */
const NEEDED = ['position', 'normal', 'buildingTop']

/**
 * Gives a mesh the city's material and removes the attributes that it doesn't need, which would only take memory on the
 * graphics card. `heightMin` and `heightMax` are extended to the mesh's heights.
 */
export function dressBuilding(mesh: Mesh, material: Material, { heightMin, heightMax }: Heights): void {
  const { geometry } = mesh
  for (const name of Object.keys(geometry.attributes)) if (!NEEDED.includes(name)) geometry.deleteAttribute(name)
  geometry.computeBoundingBox()
  heightMin.value = Math.min(heightMin.value, geometry.boundingBox?.min.y ?? 0)
  heightMax.value = Math.max(heightMax.value, geometry.boundingBox?.max.y ?? 0)
  mesh.material = material
  mesh.renderOrder = -1
}
