import type { Point, Rect } from '@/procgen/geometry2d'

/** A street as a line on the ground. */
export interface Road {
  /** Class of the road in the map data, such as "residential". */
  readonly type: string
  /** World positions of the points along the road, x and z in turn. */
  readonly points: Float32Array
  /** Distance from the first point to each point along the road, in metres. */
  readonly cumulativeDist: Float32Array
  readonly totalLength: number
  readonly bounds: Rect
  /** Area of the tile to which the road belongs. The road may reach beyond it. */
  readonly tileRect: Rect
}

/** A place on a road, and the direction in which the road leads on. */
export interface RoadPlace {
  x: number
  z: number
  dx: number
  dz: number
  /** Index of the road's last point before this position. The next search starts there. */
  segment: number
}

/** Shorter roads are ignored, in metres. */
const SHORTEST = 5

/** Creates a road. Returns null if the line is too short. */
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

/** Writes the position after the given distance along the road into `place`. */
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
