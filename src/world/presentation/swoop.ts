import type { CityState } from '../CityState'

type Raised = Pick<
  CityState,
  '_swoopOffset' | 'groundHeight' | 'terrainHeight' | 'container' | 'ground' | 'gridSections' | 'tenants'
>

/**
 * Raises the city to `lift` world units above its normal height: in a dive the city rises, and the bird keeps its
 * height. Heights are set and not changed step by step, so that rounding errors don't add up.
 */
export function raiseCity(city: Raised, lift: number): void {
  const change = lift - city._swoopOffset
  city._swoopOffset = lift
  if (city.container && city.container.position.y !== city.groundHeight + lift) {
    city.container.position.y = city.groundHeight + lift
    city.container.updateMatrix()
    // At once: a tile that asks for its own place would mark the city as updated, and the other tiles would stay behind.
    city.container.updateMatrixWorld()
  }
  if (city.ground) city.ground.mesh.position.y = city.terrainHeight + lift
  for (const { terrain } of city.gridSections.values()) if (terrain) terrain.position.y = city.terrainHeight + lift
  if (change) city.tenants.raise(lift, change)
}
