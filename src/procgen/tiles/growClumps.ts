import { type Point, type Polygon, type Polyline, pointInPolygon, pointSegmentDistance } from '../geometry2d'
import type { RealizedTile, TreeEntry } from '../records'

/** Smallest and largest radius of a clump of trees, metres. */
const [SMALLEST, LARGEST] = [7, 12]

/** Turns the trees of a tile's parks into clumps of trees, as large as the paths, ponds and roads around them allow. */
export function growClumps(trees: readonly TreeEntry[], tile: RealizedTile, tileSize: number): TreeEntry[] {
  const lines: { points: Polyline; reach: number }[] = [
    ...[...tile.paths, ...tile.roads].map(({ points, width }) => ({ points, reach: width / 2 + 1 })),
    ...[...tile.parks, ...tile.ponds].map((polygon) => ({ points: closed(polygon), reach: 1 })),
    ...tile.shoreline.map(({ a, b }) => ({ points: [a, b], reach: 1 })),
  ]
  /** Distance to the nearest thing that is no lawn. What lies beyond the tile's border is unknown. */
  const roomAt = (p: Point) => {
    let room = Math.min(LARGEST, tileSize / 2 - Math.max(Math.abs(p.x), Math.abs(p.z)))
    for (const spot of tile.featureSpots) room = Math.min(room, Math.hypot(spot.x - p.x, spot.z - p.z) - spot.r)
    for (const { points, reach } of lines) {
      for (let i = 1; i < points.length && room >= SMALLEST; i++)
        room = Math.min(room, pointSegmentDistance(p, points[i - 1], points[i]) - reach)
    }
    return room
  }
  return trees.map((tree) => {
    const clump = tile.parks.some((park) => pointInPolygon(tree, park)) ? roomAt(tree) : 0
    return clump < SMALLEST ? tree : { ...tree, clump }
  })
}

const closed = (polygon: Polygon): Polyline => [...polygon, polygon[0]]
