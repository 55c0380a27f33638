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
  }
  const grounds = [city.ground?.mesh, ...[...city.gridSections.values()].map(({ terrain }) => terrain)]
  for (const ground of grounds) if (ground) ground.position.y = city.terrainHeight + lift
  if (change) city.tenants.raise(lift, change)
}
