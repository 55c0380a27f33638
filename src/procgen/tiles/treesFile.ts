import {
  distance2D,
  type Point,
  type Polygon,
  pointInPolygon,
  pointSegmentDistance,
  polygonBounds,
} from '../geometry2d'
import type { CityGround } from '../ground/CityGround'
import type { RealizedTile, TileRoad, TreeEntry } from '../records'
import { hash01, hashList, hashPair01 } from '../seededRandom'
import { type TileFrame, tileFrame } from './tileFrame'

const TREE_BUDGET = 1400

/**
 * Plants the trees of parks, then of courts and plazas, then along streets. Places and sizes are hashes of the position
 * in the city, so that every tile computes the same tree.
 */
export function* plantTrees(tile: RealizedTile, ground: CityGround, seed: number): Generator<void, TreeEntry[]> {
  const frame = tileFrame(tile.gx, tile.gz, ground.frame.tileSize)
  const isOnLand = (p: Point) => {
    const place = { x: p.x + frame.cx, z: p.z + frame.cz }
    return ground.waterSignedDist(place.x, place.z) >= 3 && ground.isFree([place], 'grass')
  }
  const isNearFeature = (p: Point) => tile.featureSpots.some((spot) => distance2D(p, spot) < spot.r)
  const isOnPath = (p: Point) =>
    tile.paths.some(({ points, width }) => {
      const end = points[points.length - 1] // paths are straight, however many points they have
      return pointSegmentDistance(p, points[0], end) < width / 2 + 2.5
    })

  const trees: TreeEntry[] = []
  for (const park of tile.parks) {
    for (const tree of growGrid(park, PARK_GRID, frame, seed)) {
      if (!isOnLand(tree) || tile.ponds.some((pond) => pointInPolygon(tree, pond))) continue
      if (!isOnPath(tree) && !isNearFeature(tree)) trees.push(tree)
    }
    yield
  }
  for (const { kind, poly, trees: hasTrees } of tile.surfaces) {
    if (!hasTrees) continue
    for (const tree of growGrid(poly, SURFACE_GRIDS[kind], frame, seed))
      if (isOnLand(tree) && !isNearFeature(tree)) trees.push(tree)
  }
  yield
  for (const road of tile.roads) trees.push(...lineStreet(road, frame, ground, seed))
  yield
  return yield* awayFromRoads(thinOut(trees, frame, seed), tile.roads)
}

const TREES_PER_STEP = 200

/**
 * The trees that don't stand on a road. Compares bounds first, which rule out nearly all of the thousands of road
 * pieces.
 */
function* awayFromRoads(trees: TreeEntry[], roads: readonly TileRoad[]): Generator<void, TreeEntry[]> {
  const places = roads.map(({ points, width }) => ({ points, reach: width / 2 + 0.5, ...polygonBounds(points) }))
  const isFree = (tree: TreeEntry) => {
    const { x, z } = tree
    for (const { points, reach, minX, minZ, maxX, maxZ } of places) {
      if (minX - x > reach || x - maxX > reach || minZ - z > reach || z - maxZ > reach) continue
      for (let i = 1; i < points.length; i++) {
        const a = points[i - 1]
        const b = points[i]
        if ((a.x - x > reach && b.x - x > reach) || (x - a.x > reach && x - b.x > reach)) continue
        if ((a.z - z > reach && b.z - z > reach) || (z - a.z > reach && z - b.z > reach)) continue
        if (pointSegmentDistance(tree, a, b) < reach) return false
      }
    }
    return true
  }
  const free: TreeEntry[] = []
  for (let from = 0; from < trees.length; from += TREES_PER_STEP) {
    free.push(...trees.slice(from, from + TREES_PER_STEP).filter(isFree))
    yield
  }
  return free
}

/** A grid over the whole city with trees near its crossings. */
interface TreeGrid {
  /** Word from which the grid's hashes are made. */
  word: string
  /** Distance between crossings, metres. */
  spacing: number
  /** Size of the square around a crossing in which its tree stands, metres. */
  jitter: number
  /** Part of the crossings that have a tree. */
  density: number
  minScale: number
  scaleRange: number
}

const PARK_GRID: TreeGrid = { word: 'tree', spacing: 16, jitter: 9, density: 0.58, minScale: 6, scaleRange: 6 }
const GRASS_GRID: TreeGrid = { word: 'sTree', spacing: 13, jitter: 6, density: 0.42, minScale: 4, scaleRange: 4 }
const SURFACE_GRIDS = { grass: GRASS_GRID, paved: { ...GRASS_GRID, density: 0.24 } }

function growGrid(poly: Polygon, grid: TreeGrid, { cx, cz }: TileFrame, seed: number): TreeEntry[] {
  const { spacing, jitter, density, minScale, scaleRange } = grid
  const word = hashList(seed, grid.word)
  const [jitterX, jitterZ, size] = ['Jx', 'Jz', 'S'].map((letters) => hashList(word, letters))
  const { minX, minZ, maxX, maxZ } = polygonBounds(poly)
  const trees: TreeEntry[] = []
  for (let i = Math.ceil((minX + cx) / spacing); i <= Math.floor((maxX + cx) / spacing); i++) {
    for (let j = Math.ceil((minZ + cz) / spacing); j <= Math.floor((maxZ + cz) / spacing); j++) {
      if (hashPair01(word, i, j) >= density) continue
      const x = spacing * i + jitter * (hashPair01(jitterX, i, j) - 0.5) - cx
      const z = spacing * j + jitter * (hashPair01(jitterZ, i, j) - 0.5) - cz
      if (!pointInPolygon({ x, z }, poly)) continue
      trees.push({ x, y: 0, z, scale: minScale + scaleRange * hashPair01(size, i, j) })
    }
  }
  return trees
}

const STREET_SPACING = { downtown: 38, midrise: 29, residential: 24, industrial: 0 }

/**
 * Plants trees on alternating sides of a road, a few metres beyond the kerb. Industrial streets have none, and main
 * roads only if the ground has `avenueTrees`.
 */
function lineStreet({ type, district, width, points }: TileRoad, frame: TileFrame, ground: CityGround, seed: number) {
  const trees: TreeEntry[] = []
  const isMain = type !== 'residential'
  const spacing = isMain ? (district ? 0 : (ground.avenueTrees ?? 0)) : district ? STREET_SPACING[district] : 0
  if (!spacing) return trees
  const away = width / 2 + (isMain ? 1.6 : 3)
  const { cx, cz } = frame
  const grows = hashList(seed, 'stree')
  const size = hashList(seed, 'streeS')
  let side = hash01(seed, 'side', points[0].x + cx, points[0].z + cz) < 0.5 ? 1 : -1
  let carry = 0
  for (let i = 1; i < points.length; i++) {
    const a = points[i - 1]
    const b = points[i]
    const length = distance2D(a, b)
    if (length < 1e-6) continue
    const ux = (b.x - a.x) / length
    const uz = (b.z - a.z) / length
    for (let along = spacing - carry; along <= length; along += spacing) {
      const x = a.x + ux * along - uz * side * away
      const z = a.z + uz * along + ux * side * away
      const gi = Math.floor(x + cx)
      const gj = Math.floor(z + cz)
      if (ground.waterSignedDist(x + cx, z + cz) > 3 && hashPair01(grows, gi, gj) < 0.68) {
        trees.push({ x, y: 0, z, scale: 5 + 4 * hashPair01(size, gi, gj) })
      }
      side = -side
    }
    carry = (carry + length) % spacing
  }
  return trees
}

function thinOut(trees: TreeEntry[], { cx, cz }: TileFrame, seed: number): TreeEntry[] {
  if (trees.length <= TREE_BUDGET) return trees
  const share = TREE_BUDGET / trees.length
  const word = hashList(seed, 'treeBudget')
  return trees
    .filter(({ x, z }) => hashPair01(word, Math.round(x + cx), Math.round(z + cz)) < share)
    .slice(0, TREE_BUDGET)
}
