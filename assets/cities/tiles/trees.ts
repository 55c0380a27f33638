import type { CityPlan } from '@/procgen/CityPlan'
import { distance2D, lerpPoint, type Point, pointInPolygon, pointSegmentDistance } from '@/procgen/geometry2d'
import type { RealizedTile } from '@/procgen/records'
import { hashPair01 } from '@/procgen/seededRandom'
import { tileFrame } from '@/procgen/tiles/tileFrame'
import { siteOf } from '../ground/landmarkSite'
import type { Walk } from '../ground/parkWalks'
import type { SketchGround } from '../ground/SketchGround'
import { woodsIn } from './woods'

const cm = (metres: number) => Math.round(metres * 100) / 100

/** Distance between the trees of an avenue, and from its middle to them. Metres. */
const AVENUE = { spacing: 22, away: 6.5 }
/** Distance between groves in metres, and the share of the way that trees are moved towards the nearest one. */
const GROVE = { spacing: 150, pull: 0.6 }

/**
 * The trees of a tile, in metres from its middle: single ones, then the clumps of its woods. None stands where a landmark
 * is, or in the middle of a garden.
 */
export function treesOn(plan: CityPlan, ground: SketchGround, key: string, gx: number, gz: number) {
  const frame = tileFrame(gx, gz, plan.tileSize)
  const middle = { x: frame.cx, z: frame.cz }
  const sites = ground.sketch.landmarks
    .map((place) => ({ ...place, x: place.x - middle.x, z: place.z - middle.z }))
    .map((place) => siteOf(place, place.form === 'garden' ? -Math.min(place.width, place.depth) / 3 : 1))
  const tile = plan.realizeTile(gx, gz)
  const isFree = (p: Point) => isOnLawn(p, tile) && ground.waterSignedDist(p.x + middle.x, p.z + middle.z) > 0
  const avenues = ground
    .walksIn(frame)
    .flatMap(lineAvenue)
    .map(({ x, z }) => ({ x: x - middle.x, y: 0, z: z - middle.z, scale: 8 }))
    .filter(isFree)
  const others = plan.getTreesJson(key).map((tree) => {
    const grove = { ...tree, ...towardsGrove(tree, middle) }
    return isFree(tree) && isFree(grove) ? grove : tree
  })
  const woods = woodsIn(frame, ground).map(({ x, z, clump }) => ({ x: x - middle.x, z: z - middle.z, clump }))
  const isInWoods = (p: Point) => woods.some((place) => distance2D(place, p) < place.clump)
  return [
    ...[...avenues, ...others]
      .filter((tree) => !sites.some((site) => pointInPolygon(tree, site)) && !isInWoods(tree))
      .map(({ x, y, z, scale }) => ({ x: cm(x), y, z: cm(z), scale: cm(scale) })),
    ...woods.map(({ x, z, clump }) => ({ x: cm(x), y: 0, z: cm(z), scale: 8, clump })),
  ]
}

const isOnLawn = (p: Point, { parks, paths, roads }: RealizedTile) =>
  parks.some((park) => pointInPolygon(p, park)) &&
  !paths.some(({ points: [a, b], width }) => pointSegmentDistance(p, a, b) < width / 2 + 2.5) &&
  !roads.some(({ points, width }) =>
    points.some((b, i) => i > 0 && pointSegmentDistance(p, points[i - 1], b) < width / 2 + 3),
  )

/** Moves a tree towards the grove of its square, so that lawns lie open between groups of trees. */
function towardsGrove({ x, z }: Point, middle: Point): Point {
  const [i, j] = [Math.floor((x + middle.x) / GROVE.spacing), Math.floor((z + middle.z) / GROVE.spacing)]
  const grove = {
    x: (i + 0.2 + 0.6 * hashPair01(11, i, j)) * GROVE.spacing - middle.x,
    z: (j + 0.2 + 0.6 * hashPair01(13, i, j)) * GROVE.spacing - middle.z,
  }
  return lerpPoint({ x, z }, grove, GROVE.pull)
}

/** The trees on both sides of an avenue. Some may stand on neighbouring tiles. */
function lineAvenue({ points, isAvenue }: Walk): Point[] {
  if (!isAvenue) return []
  let next = AVENUE.spacing / 2
  return points.slice(1).flatMap((b, i) => {
    const a = points[i]
    const length = distance2D(a, b)
    const aside = AVENUE.away / (length || 1)
    const side = { x: -(b.z - a.z) * aside, z: (b.x - a.x) * aside }
    const trees: Point[] = []
    for (; next < length; next += AVENUE.spacing) {
      const p = lerpPoint(a, b, next / length)
      for (const sign of [1, -1]) trees.push({ x: p.x + sign * side.x, z: p.z + sign * side.z })
    }
    next -= length
    return trees
  })
}
