/*
 * Decides what the open ground of blocks and parks holds, and records it in the cell as surfaces,
 * features, ponds and paths. Blocks take their chance from a hash of their place, while a park
 * draws from the `random` it is given. In a park, earlier steps limit later ones: a statue rules
 * out both pond and pavilion, and a pond drops the paths that come too near and rules out the
 * pavilion.
 */
import type { Random } from '@/core/prng'
import {
  distance2D,
  insetPolygon,
  type Polygon,
  pointInPolygon,
  pointSegmentDistance,
  polygonBounds,
  polygonCentroid,
  rayPolygonHit,
  regularPolygon,
} from '../geometry2d'
import type { CityGround } from '../ground/CityGround'
import type { MinorStatue } from '../landmarks/LandmarkSites'
import { hashInts, hashList, hashPair01 } from '../seededRandom'
import { type BlockInterior, type PlotFrame, plotFrame, type RealizedCell } from './cell'

const PATH_WIDTH = 3.6

/** Chooses the ground that blocks keep free: a plaza, a court behind houses, a yard between sheds. */
export function reserveBlockInteriors(cell: RealizedCell, ground: CityGround, seed: number): void {
  const word = hashList(seed, 'interior')
  // The chance depends on the block's centre, rounded to metres, and not on its index. The result
  // must keep the order of `cell.blocks`, since `placeBuildings` pairs the two lists by index.
  cell.blockInteriors = cell.blocks.map((block) => {
    const c = polygonCentroid(block)
    return reserveInterior(cell, block, ground, hashPair01(word, Math.round(c.x), Math.round(c.z)))
  })
}

function reserveInterior(cell: RealizedCell, block: Polygon, ground: CityGround, chance: number): BlockInterior {
  if (cell.district === 'industrial') {
    const yard = chance < 0.72 && insetPolygon(block, 4)
    if (yard && ground.isFree(yard, 'paving')) cell.surfaces.push({ kind: 'paved', trees: false, poly: yard })
    // The yard is a surface and no more: with null, the block is still built on.
    return null
  }
  const frame = plotFrame(block)
  if (!frame) return null
  const width = 2 * Math.min(frame.hu, frame.hv)

  if (cell.district === 'downtown') {
    const plaza = chance <= 0.07 && width <= 115 && insetPolygon(block, 7)
    if (!plaza || !ground.isFree(plaza, 'paving')) return null
    cell.surfaces.push({ kind: 'paved', trees: true, poly: plaza })
    const center = polygonCentroid(plaza)
    cell.features.push({ kind: 'fountain', center, radius: 3.5, height: 1.2, angle: frame.angle })
    // `emitBlockBuildings` puts nothing on a block with this mark.
    return { kind: 'plaza' }
  }

  // A rectangle 76 m wide keeps 16 m after an inset of 30 m from both sides, which is just the
  // half size of 8 m asked for below. Other shapes may keep less, hence the second check.
  const court = chance <= 0.5 && width >= 76 && insetPolygon(block, 30)
  const courtFrame = court && plotFrame(court)
  if (!courtFrame || Math.min(courtFrame.hu, courtFrame.hv) < 8) return null
  // The same number decides again: below 0.3 the court is grass with trees, from 0.3 to 0.5 it is
  // paved.
  const isGrass = chance < 0.3
  if (!ground.isFree(court, isGrass ? 'grass' : 'paving')) return null
  cell.surfaces.push({ kind: isGrass ? 'grass' : 'paved', trees: isGrass, poly: court })
  // This mark also keeps towers off the block, as `emitBlockBuildings` then turns them into
  // midrise houses.
  return { kind: 'reserved' }
}

interface ParkOptions {
  /**
   * Feeds the hash that shapes the pond's bank. The other choices draw from `random`.
   */
  seed: number
  random: Random
  /** Whether the great statue stands in this park. Then it gets paths, but no pond and no pavilion. */
  isStatueCell: boolean
  minorStatue: MinorStatue | null
}

/** Adds the plinth, pond, footpaths and pavilion of a park, as far as there is room. */
export function buildParkInterior(cell: RealizedCell, ground: CityGround, options: ParkOptions): void {
  const { random, isStatueCell, minorStatue } = options
  const park = cell.parkPoly
  const frame = park && park.length >= 3 && plotFrame(park)
  if (!frame) return
  // If the inset fails, the paths may run up to the park's own outline.
  const walk = insetPolygon(park, 12) ?? park
  const half = Math.min(frame.hu, frame.hv)
  const hasStatue = isStatueCell || minorStatue !== null

  if (minorStatue) {
    const { x, z, plinthRadius: radius, plinthHeight: height } = minorStatue
    const clearRadius = radius + 9
    cell.features.push({ kind: 'plinth', center: { x, z }, radius, height, angle: frame.angle, clearRadius })
  }
  if (!hasStatue && half > 48 && random() < 0.45) {
    const pond = drawPond(frame, half, options)
    // With tiles of 100 m, a pond from x = 90 to x = 110 would lie in two of them and is dropped.
    const isWhole = isWithinOneTile(pond, ground.frame.tileSize) && pond.every((p) => pointInPolygon(p, walk))
    if (isWhole && ground.isFree(pond, 'paving')) cell.ponds.push(pond)
  }
  layPaths(cell, frame, walk, random)
  if (!hasStatue && !cell.ponds.length && half > 40 && random() < 0.45) {
    const radius = 4.5 + 3 * random()
    const pad = regularPolygon(frame.c, radius + 7 + 5 * random(), 10, frame.angle)
    if (!ground.isFree(pad, 'paving')) return
    const height = 5 + 3 * random()
    cell.features.push({ kind: 'pavilion', center: frame.c, radius, height, angle: frame.angle })
    cell.surfaces.push({ kind: 'paved', trees: false, poly: pad })
  }
}

function drawPond({ c, ux, uz }: PlotFrame, half: number, { seed, random }: ParkOptions): Polygon {
  const radius = half * (0.3 + 0.16 * random())
  // With `half` at 60 and a middling draw, the radius is 22.8 m and `off` is 18.6 m, so each
  // random term moves the centre by 9.3 m at most.
  const off = 0.5 * (half - radius)
  const x = c.x + ux * (random() - 0.5) * off - uz * (random() - 0.5) * off
  const z = c.z + uz * (random() - 0.5) * off + ux * (random() - 0.5) * off
  // The uneven bank comes from a hash of the pond's rounded place and the corner's number, so it
  // takes no draws from `random`.
  const bank = hashList(seed, 'pond', Math.round(x), Math.round(z))
  return regularPolygon({ x, z }, radius, 12, random() * Math.PI, (k) => {
    return radius * (0.76 + (0.24 * hashInts(bank, k)) / 2 ** 32)
  })
}

function isWithinOneTile(poly: Polygon, tileSize: number): boolean {
  const { minX, minZ, maxX, maxZ } = polygonBounds(poly)
  const isSame = (min: number, max: number) => Math.floor(min / tileSize) === Math.floor(max / tileSize)
  return isSame(minX, maxX) && isSame(minZ, maxZ)
}

/** Adds two or three straight paths through the middle of a park, except where a pond is in the way. */
function layPaths(cell: RealizedCell, { c, ux, uz, angle }: PlotFrame, walk: Polygon, random: Random): void {
  const directions = [
    [ux, uz],
    [-uz, ux],
  ]
  if (random() < 0.5) {
    // This is 34 to 63 degrees from the first path, which keeps the third well apart from both
    // others.
    const third = angle + 0.6 + 0.5 * random()
    directions.push([Math.cos(third), Math.sin(third)])
  }
  const ponds = cell.ponds.map((pond) => {
    const middle = polygonCentroid(pond)
    // A pond counts as a circle through its farthest corner, so a path may be dropped although it
    // would just miss the water.
    return { middle, reach: Math.max(...pond.map((p) => distance2D(p, middle))) }
  })
  for (const [dx, dz] of directions) {
    const back = rayPolygonHit(c, -dx, -dz, walk)
    const forward = rayPolygonHit(c, dx, dz, walk)
    if (!back || !forward) continue
    const points = [back.point, forward.point]
    if (ponds.some(({ middle, reach }) => pointSegmentDistance(middle, points[0], points[1]) < reach + 5)) continue
    cell.paths.push({ width: PATH_WIDTH, points })
  }
}
