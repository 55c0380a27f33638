import type { BuildingForcefield } from '@/world/collision/BuildingForcefield'
import type { PlayerObject } from '../bird/PlayerObject'
import type { FlightState } from '../FlightState'
import type { SolidCity } from '../neighbours'

type Feeler = Pick<FlightState, 'avoidanceConfig' | '_nearbyForcefields' | '_mouseHeightOffset'>

/** Height at which the model flies: it climbs and dives around the bird's own height. */
export const flightHeight = (
  { _mouseHeightOffset }: Pick<FlightState, '_mouseHeightOffset'>,
  { position, userData }: PlayerObject,
): number => position.y + _mouseHeightOffset + (userData.bankOffset?.y ?? 0)

export const birdRadius = (
  { avoidanceConfig }: Pick<FlightState, 'avoidanceConfig'>,
  { forcefieldConfig }: SolidCity,
): number => (forcefieldConfig.facadeSegments ? avoidanceConfig.facadeBirdRadius : avoidanceConfig.birdRadius)

/** Lists the shapes around the bird that block at its height. `further` widens the search. Reuses the flight's list. */
export function lookAround(flight: Feeler, city: SolidCity, bird: PlayerObject, further = 0): BuildingForcefield[] {
  const { queryRadius, verticalPaddingBelow, tallWallClearanceAbove } = flight.avoidanceConfig
  const { x, z } = bird.position
  const y = flightHeight(flight, bird)
  const near = flight._nearbyForcefields
  const radius = queryRadius + further
  city.getNearbyBuildingForcefields(x, z, radius, near, y, verticalPaddingBelow, tallWallClearanceAbove)
  const height = y - city.getBuildingForcefieldYOffset()
  let count = 0
  for (const field of near) if (blocksAt(flight, field, height)) near[count++] = field
  near.length = count
  return near
}

/**
 * Whether a shape blocks a bird at this height, measured in the city as it lies while no dive raises it. The bird may
 * pass closer above low walls than above tall ones.
 */
export function blocksAt(
  { avoidanceConfig }: Pick<FlightState, 'avoidanceConfig'>,
  { yMin, yMax }: BuildingForcefield,
  height: number,
): boolean {
  const { tallWallHeight, tallWallClearanceAbove, wallClearanceAbove, verticalPaddingBelow } = avoidanceConfig
  const clearance = yMax - yMin >= tallWallHeight ? tallWallClearanceAbove : wallClearanceAbove
  return yMin - verticalPaddingBelow <= height && height <= yMax + clearance
}

/** Whether any part of the shape can lie within reach. This quick test spares most shapes the exact one. */
export function isWithin({ x, z, broadR }: BuildingForcefield, fromX: number, fromZ: number, reach: number): boolean {
  const dx = x - fromX
  const dz = z - fromZ
  return dx * dx + dz * dz <= (reach + broadR) ** 2
}
