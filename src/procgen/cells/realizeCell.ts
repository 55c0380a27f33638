/*
 * Builds the ground of one cell from its quad. A cell with a mapped plan takes its plots and
 * streets from that plan; otherwise the first match decides among water, campus, park and a layout
 * of streets. Each case returns the same record, with the lists it doesn't need left empty. For
 * laid-out streets the order matters: they are cut first, then extended to the main roads, and
 * clipped by the ground last.
 */
import type { Random } from '@/core/prng'
import { courtOf } from '../buildings/closedRows'
import {
  distance2D,
  insetPolygon,
  type Point,
  type Polygon,
  type Polyline,
  pointSegmentDistance,
  polygonCentroid,
  rayPolygonHit,
} from '../geometry2d'
import { type CityGround, type GroundCell, PARK_FIELD } from '../ground/CityGround'
import type { LandmarkSites } from '../landmarks/LandmarkSites'
import { CELL_INSET } from '../planFrame'
import type { TileSurface } from '../records'
import { hash01, rngFor } from '../seededRandom'
import { type CellLayout, cellKey, type RealizedCell } from './cell'
import { subdivideGrid } from './gridLayout'
import { buildParkInterior, reserveBlockInteriors } from './interiors'
import { subdivideRadial } from './radialLayout'
import { subdivideSuperblock } from './superblockLayout'

/** Lays out the ground of one cell. Its buildings come later, and only for tiles that are shown. */
export function realizeCell(place: GroundCell, seed: number, ground: CityGround, sites: LandmarkSites): RealizedCell {
  const { kV, kH, quad } = place
  const center = polygonCentroid(quad)
  // A cell is water only if its centre and all its corners lie more than 10 m inside the water. A
  // cell that is partly water goes on as land.
  const cell: RealizedCell = {
    quad,
    center,
    district: ground.districtAt(center.x, center.z),
    density: ground.densityAt(center.x, center.z),
    heightMul: 0.75 + 0.5 * hash01(seed, 'char', kV, kH),
    isPark: false,
    isWater: [center, ...quad].every((p) => ground.waterSignedDist(p.x, p.z) < -10),
    parkPoly: null,
    layout: 'grid',
    streets: [],
    blocks: [],
    blockInteriors: [],
    surfaces: [],
    paths: [],
    ponds: [],
    features: [],
  }
  if (place.plan) {
    cell.layout = 'mapped'
    // This is the plan's own array, not a copy, so adding a block to the cell would change the
    // plan too.
    cell.blocks = place.plan.plots
    // Keeps one entry for each plot, with nothing reserved, so every index still matches.
    cell.blockInteriors = cell.blocks.map(() => null)
    cell.surfaces = cell.blocks.flatMap((plot) => coverPlot(plot, ground))
    cell.streets = place.plan.streets.map((street) => ({ ...street, type: 'residential', district: cell.district }))
    return cell
  }
  const inner = insetPolygon(quad, CELL_INSET)
  // A quad too small for the inset stays an empty cell.
  if (cell.isWater || !inner) return cell

  const outer = () => insetPolygon(quad, CELL_INSET - 8) ?? inner // up to the pavement of the main roads
  // Seeded by the cell's own keys, so a cell comes out the same whichever cells are made before
  // it.
  const random = rngFor(seed, 'cell', kV, kH)
  if (sites.dataCenterKeys.has(cellKey(place))) {
    cell.isDataCenter = true
    cell.layout = 'datacenter'
    const poly = outer()
    if (ground.isFree(poly, 'paving')) cell.surfaces.push({ kind: 'paved', trees: false, poly })
    return cell
  }

  const isStatueCell = sites.isStatueCell(place)
  // A statue cell is a park whatever the park field says, and then takes no draw from `random`
  // here.
  if (isStatueCell || isParkLand(center, ground, random)) {
    cell.isPark = true
    cell.parkPoly = outer()
    buildParkInterior(cell, ground, { seed, random, isStatueCell, minorStatue: sites.minorStatueAt(place) })
    return cell
  }

  // Hashed apart from `random`, so the choice doesn't depend on the draws made so far. The name
  // stays 'radial' even if `subdivideRadial` falls back on a grid.
  cell.layout = chooseLayout(cell, hash01(seed, 'layout', kV, kH))
  if (cell.layout === 'radial') subdivideRadial(cell, inner, ground, random)
  else if (cell.layout === 'superblock') subdivideSuperblock(cell, inner, random)
  else subdivideGrid(cell, inner, random, { oldtown: cell.layout === 'oldtown' })
  // Must come before the clipping, since an end is extended only where it still lies on the inner
  // outline.
  for (const street of cell.streets) street.points = joinMainRoads(street.points, place, inner, ground)
  reserveBlockInteriors(cell, ground, seed)
  // Clipping gives a list of pieces: a street may vanish or become several, which keep its type,
  // district and rank.
  cell.streets = cell.streets.flatMap((street) =>
    ground.clipStreet(street.points).map((points) => ({ ...street, points })),
  )
  return cell
}

/**
 * The random term moves the field by up to 0.05 either way, which roughens the limit between parks
 * and streets.
 */
const isParkLand = (center: Point, ground: CityGround, random: Random): boolean =>
  ground.inCentralPark(center.x, center.z) ||
  ground.parkFieldAt(center.x, center.z) + 0.1 * (random() - 0.5) > PARK_FIELD

/** The open ground of a mapped plot: gardens behind closed rows of houses, or paving. */
function coverPlot(plot: Polygon, ground: CityGround): TileSurface[] {
  if (!ground.housesAt) return []
  const { x, z } = polygonCentroid(plot)
  const { gardens, depth } = ground.housesAt(x, z)
  if (!gardens) return [{ kind: 'paved', trees: false, poly: plot }]
  // Gardens start 1 m behind the rows of houses. Where towers may stand, or no court is left, the
  // plot gets no surface.
  const court = !ground.hasTowersAt(x, z) && courtOf(plot, depth + 1)
  return court ? [{ kind: 'grass', trees: true, poly: court }] : []
}

/** Limits of the random number `chance` below which a district gets each layout. Above them it gets a grid. */
const LAYOUTS = {
  downtown: { radial: 0.13, oldtown: 0.3, superblock: 0 },
  midrise: { radial: 0.1, oldtown: 0.4, superblock: 0.54 },
  residential: { radial: 0.06, oldtown: 0.34, superblock: 0.6 },
  industrial: { radial: 0, oldtown: 0, superblock: 0 },
} as const

/**
 * The limits add up. In midrise, 10% are radial, the next 30% old town, the next 14% superblocks
 * and the other 46% grids. A limit of 0 rules a layout out.
 */
function chooseLayout({ district }: RealizedCell, chance: number): CellLayout {
  const limits = LAYOUTS[district]
  if (chance < limits.radial) return 'radial'
  if (chance < limits.oldtown) return 'oldtown'
  return chance < limits.superblock ? 'superblock' : 'grid'
}

/** Extends a local street to the middle of the main roads, wherever it ends on the inner outline of its cell. */
function joinMainRoads(street: Polyline, place: GroundCell, inner: Polygon, ground: CityGround): Polyline {
  // Needs at least two points. With exactly two, the middle part is empty and each end is extended
  // away from the other.
  const last = street.length - 1
  const join = (prev: Point, end: Point): Point => {
    // The tolerance of 0.75 m allows for rounding. Ends inside the cell, such as those on a ring
    // road, stay where they are.
    const isOnOutline = inner.some((a, i) => pointSegmentDistance(end, a, inner[(i + 1) % inner.length]) < 0.75)
    const length = distance2D(prev, end)
    if (!isOnOutline || length < 1e-6) return end
    const ux = (end.x - prev.x) / length
    const uz = (end.z - prev.z) / length
    const hit = rayPolygonHit(prev, ux, uz, place.quad)
    // The direction has length 1, so `hit.t` is in metres from `prev`. An end that already reaches
    // the quad's edge is left alone.
    if (!hit || hit.t <= length) return end
    const t = ground.reachRoad(place, hit.edge, prev, ux, uz, hit.t)
    return { x: prev.x + ux * t, z: prev.z + uz * t }
  }
  return [join(street[1], street[0]), ...street.slice(1, last), join(street[last - 1], street[last])]
}
