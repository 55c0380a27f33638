import type { Material, Mesh } from 'three'
import type { createCityUniforms } from './cityUniforms'

type Heights = Pick<ReturnType<typeof createCityUniforms>, 'heightMin' | 'heightMax'>

/** By the shaders of cities. */
const NEEDED = ['position', 'normal', 'buildingTop']

/** Only the shape is left of what it was. The city's range of heights takes it in. */
export function dressBuilding(mesh: Mesh, material: Material, { heightMin, heightMax }: Heights): void {
  const { geometry } = mesh
  for (const name of Object.keys(geometry.attributes)) if (!NEEDED.includes(name)) geometry.deleteAttribute(name) // the graphics card need not have them
  geometry.computeBoundingBox()
  heightMin.value = Math.min(heightMin.value, geometry.boundingBox?.min.y ?? 0)
  heightMax.value = Math.max(heightMax.value, geometry.boundingBox?.max.y ?? 0)
  mesh.material = material
  mesh.renderOrder = -1
}
