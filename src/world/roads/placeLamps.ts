import type { WorldBounds } from '@/core/GridCoverage'
import { seededRandom } from '@/core/prng'
import { findOnRoad, type Road } from './Road'

/**
 * Distances in metres by class of road: `offset` from the middle of the road to its lamps, `spacing` from one lamp to
 * the next.
 */
const LAMP_ROAD_TYPES: Record<string, { offset: number; spacing: number }> = {
  motorway: { offset: 10, spacing: 62 },
  trunk: { offset: 11.7, spacing: 62 },
  primary: { offset: 8.7, spacing: 52 },
  secondary: { offset: 7, spacing: 52 },
  tertiary: { offset: 6.5, spacing: 55 },
  residential: { offset: 5.5, spacing: 60 },
  living_street: { offset: 5, spacing: 64 },
  unclassified: { offset: 5.5, spacing: 64 },
}

const LANES = new Set(['residential', 'living_street', 'unclassified'])

/** Shorter roads have no lamps, in metres. */
const SHORTEST = 30

/** World position of a street lamp, and the rotation with which its arm reaches over the road. */
export interface Lamp {
  x: number
  z: number
  rotY: number
}

/**
 * The lamps of a tile, at most `most`. If there are too many, lamps in small streets are left out evenly, while main
 * roads keep theirs.
 */
export function placeLamps(roads: readonly Road[], world: WorldBounds, most: number): Lamp[] {
  const place = (wanted: readonly Road[]) => wanted.flatMap((road) => placeLampsForRoad(road, world))
  const onMainRoads = place(roads.filter(({ type }) => !LANES.has(type)))
  const inLanes = place(roads.filter(({ type }) => LANES.has(type)))
  const share = Math.min(1, (most - onMainRoads.length) / inLanes.length)
  const kept = inLanes.filter((_, i) => Math.floor((i + 1) * share) > Math.floor(i * share))
  return [...onMainRoads, ...kept].slice(0, most)
}

/**
 * The lamps of a road, alternately on its left and right side. They depend only on the road's position, so they are the
 * same on every visit.
 */
export function placeLampsForRoad(road: Road, { min_x, max_x, min_z, max_z }: WorldBounds): Lamp[] {
  const { type, totalLength, points, tileRect } = road
  const { offset, spacing } = LAMP_ROAD_TYPES[type] ?? { offset: 0, spacing: Infinity }
  if (totalLength < Math.max(SHORTEST, 0.7 * spacing)) return []
  const lamps: Lamp[] = []
  const at = { x: 0, z: 0, dx: 0, dz: 0, segment: 0 }
  let side = seededRandom(91.7 * points[0] + 47.3 * points[1]) < 0.5 ? 1 : -1
  for (let metres = spacing / 2; metres < totalLength; metres += spacing) {
    findOnRoad(road, metres, at)
    const lateral = side * (offset + 0.8 * (seededRandom(12.9 * at.x + 31.7 * at.z) - 0.5))
    const x = at.x - at.dz * lateral
    const z = at.z + at.dx * lateral
    const isOnTile = x >= tileRect.minX && x < tileRect.maxX && z >= tileRect.minZ && z < tileRect.maxZ
    const isInWorld = x >= min_x && x <= max_x && z >= min_z && z <= max_z
    if (isOnTile && isInWorld) lamps.push({ x, z, rotY: Math.atan2(at.dx * side, at.dz * side) })
    side = -side
  }
  return lamps
}
