import type { Random } from '@/core/prng'
import { type BlockInterior, framePoint, plotFrame, type RealizedCell } from '../cells/cell'
import { insetPolygon, length2D, lerpPoint, type Point, type Polygon, pointInPolygon, signedArea } from '../geometry2d'
import { Facade, Roof } from '../records'
import { type BuildJob, building, rect } from './footprints'
import { emitChimney, emitRoofClutter, parapetFor } from './roofDetails'

/** Adds houses along every side of a plot, facing the street, and a few behind them if the block has no court. */
export function emitPerimeterRows(
  plot: Polygon,
  kind: 'midrise' | 'residential',
  cell: Pick<RealizedCell, 'density' | 'heightMul' | 'layout'>,
  interior: BlockInterior,
  job: BuildJob,
): void {
  const isMidrise = kind === 'midrise'
  const oldtown = cell.layout === 'oldtown'
  const tallness = (0.6 + 0.7 * cell.density) * cell.heightMul
  const inwards = signedArea(plot) < 0 ? -1 : 1
  plot.forEach((start, i) => {
    const end = plot[(i + 1) % plot.length]
    const length = length2D(end.x - start.x, end.z - start.z)
    const side = { start, length, ux: (end.x - start.x) / length, uz: (end.z - start.z) / length, inwards }
    emitRow(side, plot, { isMidrise, oldtown, tallness }, job)
  })
  if (!interior) emitInfill(plot, { isMidrise, tallness }, job)
}

/** One side of a plot. */
interface Side {
  start: Point
  length: number
  ux: number
  uz: number
  /** 1 when the plot lies towards (-uz, ux), else -1. */
  inwards: number
}

interface RowStyle {
  isMidrise: boolean
  oldtown: boolean
  tallness: number
}

function emitRow(side: Side, plot: Polygon, style: RowStyle, job: BuildJob): void {
  const { random, ground } = job
  const { isMidrise, oldtown, tallness } = style
  const fullDepth = oldtown ? 8 + 5 * random() : isMidrise ? 13 + 9 * random() : 8 + 6 * random()
  // Both ends of the row stay free for the rows of the neighbouring sides.
  const setback = (oldtown ? 1.45 * fullDepth : fullDepth) + (isMidrise ? 2 : 1)
  if (side.length < 2 * setback + 8) return

  for (let at = setback; at < side.length - setback; ) {
    const width = oldtown ? 6 + 7 * random() : isMidrise ? 15 + 11 * random() : 7 + 8 * random()
    const gap = oldtown ? 0.4 + 0.9 * random() : 0.5 + (isMidrise ? 2.2 : 1.4) * random()
    if (at + width > side.length - setback) return
    const lot = fitLot(side, at + width / 2, width, fullDepth, plot, job)
    at += width + gap
    if (!lot) continue

    const height = Math.max(5, ground.heightAt(lot.centre.x, lot.centre.z, rowHeight(isMidrise, random) * tallness))
    const materialIndex = rowFacade(isMidrise, random())
    const gabled = isMidrise ? height < 34 && random() < 0.32 : random() < 0.8
    emitHouse(lot, height, materialIndex, gabled, isMidrise ? ROW_MIDRISE : ROW_HOUSE, job)
  }
}

/** The ground of a house. `width` runs along (ux, uz), `depth` across it. */
interface Lot {
  poly: Polygon
  centre: Point
  ux: number
  uz: number
  width: number
  depth: number
}

/**
 * Finds the deepest lot that fits at a place along a side, of three depths to try. Null when none of at least 5 m fits.
 */
function fitLot(side: Side, at: number, width: number, fullDepth: number, plot: Polygon, job: BuildJob): Lot | null {
  const { start, ux, uz, inwards } = side
  for (const share of [1, 0.66, 0.42]) {
    const depth = fullDepth * share
    if (depth < 5) return null
    const centre = {
      x: start.x + ux * at + (-uz * inwards * depth) / 2,
      z: start.z + uz * at + (ux * inwards * depth) / 2,
    }
    const poly = rect(centre, ux, uz, width / 2, depth / 2)
    // Tests points slightly inside the footprint: its front lies exactly on the plot's edge, where rounding would
    // decide.
    if (poly.every((p) => pointInPolygon(lerpPoint(p, centre, 0.001), plot)) && job.ground.isFree(poly, 'building')) {
      return { poly, centre, ux, uz, width, depth }
    }
  }
  return null
}

function rowHeight(isMidrise: boolean, random: Random): number {
  if (isMidrise) return 22 + 42 * random()
  const height = 6 + 9 * random()
  return random() < 0.14 ? 15 + 12 * random() : height
}

function rowFacade(isMidrise: boolean, chance: number): Facade {
  if (isMidrise) {
    if (chance < 0.42) return Facade.brick
    if (chance < 0.58) return Facade.concrete
    return chance < 0.72 ? Facade.stone : Facade.any
  }
  if (chance < 0.56) return Facade.brick
  if (chance < 0.7) return Facade.wood
  return chance < 0.84 ? Facade.stone : Facade.any
}

/** Adds free-standing buildings in the middle of a block. */
function emitInfill(plot: Polygon, style: Pick<RowStyle, 'isMidrise' | 'tallness'>, job: BuildJob): void {
  const { random, ground } = job
  const { isMidrise, tallness } = style
  const core = insetPolygon(plot, isMidrise ? 26 : 20)
  const frame = core && plotFrame(core)
  if (!frame || Math.min(frame.hu, frame.hv) <= 8) return
  const { ux, uz, hu, hv } = frame
  for (let left = 2 + Math.floor(random() * (isMidrise ? 3 : 4)); left > 0; left--) {
    const width = Math.min(10 + 12 * random(), 2 * hu - 2)
    const depth = Math.min(10 + 10 * random(), 2 * hv - 2)
    if (width < 8 || depth < 8) continue
    const a = (random() - 0.5) * Math.max(0, 2 * hu - width - 2)
    const b = (random() - 0.5) * Math.max(0, 2 * hv - depth - 2)
    const centre = framePoint(frame, a, b)
    const poly = rect(centre, ux, uz, width / 2, depth / 2)
    if (!ground.isFree(poly, 'building')) continue

    const drawn = (5 + random() * (isMidrise ? 16 : 8)) * tallness
    const height = Math.max(4, ground.heightAt(centre.x, centre.z, drawn))
    const isConcrete = isMidrise && random() < 0.35
    const materialIndex = isConcrete ? Facade.concrete : random() < 0.5 ? Facade.brick : Facade.any
    const gabled = isMidrise ? height < 28 && random() < 0.24 : random() < 0.68
    emitHouse({ poly, centre, ux, uz, width, depth }, height, materialIndex, gabled, INFILL, job)
  }
}

interface RoofStyle {
  /** Part of the flat roofs that are tiled, 0 to 1. */
  tiled: number
  /** Least height of a gable for each metre of the house's depth. */
  slope: number
  /** Least height of a gable, metres. */
  minRidge: number
  /** Greatest height of a gable, metres. */
  maxRidge: number
  /** Whether the house stands in a row. Then its roof may have a parapet, and a tall one carries more. */
  inRow: boolean
}

const ROW_HOUSE: RoofStyle = { tiled: 0.35, slope: 0.22, minRidge: 2.2, maxRidge: 5.5, inRow: true }
const ROW_MIDRISE: RoofStyle = { ...ROW_HOUSE, tiled: 0.28 }
const INFILL: RoofStyle = { tiled: 0.3, slope: 0.2, minRidge: 2, maxRidge: 5, inRow: false }

function emitHouse(
  lot: Lot,
  height: number,
  materialIndex: Facade,
  gabled: boolean,
  style: RoofStyle,
  { random, out }: BuildJob,
): void {
  const { poly, centre, ux, uz, width, depth } = lot
  const roofIndex = gabled || random() < style.tiled ? Roof.tiles : Roof.any
  const house = building(poly, 0, height, materialIndex, roofIndex, random, Math.atan2(uz, ux))
  out.push(house)
  if (gabled) {
    const span = style.inRow ? depth : Math.min(width, depth)
    const ridge = span * (style.slope + 0.12 * random())
    house.roofShape = 'gable'
    house.roofHeight = Math.max(style.minRidge, Math.min(style.maxRidge, ridge))
    emitChimney(out, house, centre, ux, uz, width, depth, random)
    return
  }
  if (style.inRow) house.parapet = parapetFor(random, height, Math.min(width, depth))
  emitRoofClutter(out, {
    center: centre,
    ux,
    uz,
    hw: width / 2,
    hd: depth / 2,
    y: height,
    seedFract: house.seedFract,
    angle: house.angle,
    random,
    tier: style.inRow && height > 26 ? 'mid' : 'low',
  })
}
