import type { Point, Rect } from '@/procgen/geometry2d'

/** A street as a line on the ground. */
export interface Road {
  /** What maps call it: "residential". */
  readonly type: string
  /** In the world: x and z of one point after the other. */
  readonly points: Float32Array
  /** Metres along the road, from its first point to each. */
  readonly cumulativeDist: Float32Array
  readonly totalLength: number
  readonly bounds: Rect
  /** The tile that it belongs to. It may reach beyond. */
  readonly tileRect: Rect
}

/** A place on a road, and the direction in which the road leads on. */
export interface RoadPlace {
  x: number
  z: number
  dx: number
  dz: number
  /** After which point of the road it lies. The next search starts there. */
  segment: number
}

/** Shorter ones are crumbs, metres. */
const SHORTEST = 5

/** Null for what is too short to be a road, or no line at all. */
export function createRoad(type: string, line: readonly Point[], tileRect: Rect): Road | null {
  const points = new Float32Array(2 * line.length)
  const cumulativeDist = new Float32Array(line.length)
  const bounds = { minX: Infinity, maxX: -Infinity, minZ: Infinity, maxZ: -Infinity }
  let totalLength = 0
  for (let i = 0; i < line.length; i++) {
    const { x, z } = line[i]
    if (i) totalLength += Math.hypot(x - line[i - 1].x, z - line[i - 1].z)
    points[2 * i] = x
    points[2 * i + 1] = z
    cumulativeDist[i] = totalLength
    bounds.minX = Math.min(bounds.minX, x)
    bounds.maxX = Math.max(bounds.maxX, x)
    bounds.minZ = Math.min(bounds.minZ, z)
    bounds.maxZ = Math.max(bounds.maxZ, z)
  }
  return totalLength > SHORTEST ? { type, points, cumulativeDist, totalLength, bounds, tileRect } : null
}

/** Writes into `place` where one is after so many metres. */
export function findOnRoad({ points, cumulativeDist }: Road, metres: number, place: RoadPlace): void {
  const last = cumulativeDist.length - 2
  let i = place.segment
  while (i < last && cumulativeDist[i + 1] < metres) i++
  while (i > 0 && cumulativeDist[i] > metres) i--
  const length = cumulativeDist[i + 1] - cumulativeDist[i]
  const x = points[2 * i]
  const z = points[2 * i + 1]
  place.dx = length > 0 ? (points[2 * i + 2] - x) / length : 0
  place.dz = length > 0 ? (points[2 * i + 3] - z) / length : 0
  const along = Math.min(metres - cumulativeDist[i], length)
  place.x = x + place.dx * along
  place.z = z + place.dz * along
  place.segment = i
}
