import type { BlockInterior, CellFeature, RealizedCell } from '../cells/cell'
import { insetPolygon, type Polygon, polygonCentroid, regularPolygon } from '../geometry2d'
import { PLINTH_BASE_HEIGHT, PLOT_INSET } from '../planFrame'
import { type DataCenterSignSite, type District, Facade, Roof } from '../records'
import { emitClosedRows, sliceAcross } from './closedRows'
import { emitDataCenter } from './dataCenter'
import { type BuildJob, building, drawSeedFract } from './footprints'
import { emitSlabs } from './industry'
import { emitPerimeterRows } from './perimeterRows'
import { emitTowers } from './towers'

/** Width of the lots into which a long mapped block is cut where towers may stand, metres. */
const LOT_WIDTH = 50

/** Adds all buildings, fountains and plinths of a cell, in steps. Returns the place of the roof sign for a campus. */
export function* placeBuildings(cell: RealizedCell, job: BuildJob): Generator<void, DataCenterSignSite | null> {
  if (cell.isWater) return null
  for (const feature of cell.features) emitFeature(feature, job)
  if (cell.isDataCenter) return emitDataCenter(cell.quad, job)?.sign ?? null
  if (!cell.isPark) {
    for (const [i, block] of cell.blocks.entries()) {
      emitBlockBuildings(block, cell, cell.blockInteriors[i], job)
      if (i % 50 === 49) yield
    }
  }
  return null
}

function emitFeature({ kind, center, radius, height, angle }: CellFeature, job: BuildJob): void {
  const { ground, random, out } = job
  const octagon = regularPolygon(center, radius, 8, angle)
  if (kind === 'plinth') {
    const stone = { materialIndex: Facade.stone, roofIndex: Roof.concrete, angle, levelCount: 1 }
    const seedFract = drawSeedFract(random)
    const step = regularPolygon(center, radius + 0.9, 8, angle)
    const base = PLINTH_BASE_HEIGHT
    out.push({ ...stone, poly: step, yBottom: 0, yTop: base, seedFract, floorHeight: 3 })
    out.push({
      ...stone,
      poly: octagon,
      yBottom: base,
      yTop: base + height,
      seedFract,
      floorHeight: Math.max(3, height),
    })
  } else if (!ground.isFree(octagon, 'building')) {
    return
  } else if (kind === 'pavilion') {
    out.push(building(octagon, 0, height, Facade.wood, Roof.tiles, random, angle))
  } else {
    out.push({
      poly: octagon,
      yBottom: 0,
      yTop: height,
      materialIndex: Facade.stone,
      roofIndex: Roof.metal,
      angle,
      seedFract: drawSeedFract(random),
      levelCount: 1,
      floorHeight: Math.max(2.6, height),
    })
  }
}

function emitBlockBuildings(block: Polygon, cell: RealizedCell, interior: BlockInterior, job: BuildJob): void {
  if (interior?.kind === 'plaza') return
  const plot = cell.layout === 'mapped' ? block : insetPolygon(block, PLOT_INSET)
  if (!plot) return
  const { x, z } = polygonCentroid(plot)
  let kind = blockKind(cell, job.random())
  if (kind === 'downtown' && (interior || !job.ground.hasTowersAt(x, z))) kind = 'midrise'
  const scale = cell.district === 'downtown' ? 1 : 0.72
  if (kind === 'downtown' && cell.layout === 'mapped') emitLots(plot, cell, scale, job)
  else if (kind === 'downtown') emitTowers(plot, cell, scale, job)
  else if (kind === 'industrial') emitSlabs(plot, job)
  else if (job.ground.housesAt) emitClosedRows(plot, job.ground.housesAt(x, z), job)
  else emitPerimeterRows(plot, kind, cell, interior, job)
}

/** Cuts a mapped block into lots, since it may be long, and gives each a tower or a row of houses. */
function emitLots(plot: Polygon, cell: RealizedCell, scale: number, job: BuildJob): void {
  const { ground, out } = job
  for (const lot of sliceAcross(plot, LOT_WIDTH)) {
    const { x, z } = polygonCentroid(lot)
    const before = out.length
    // Nothing is built when a tower's random size doesn't fit: another draw may.
    for (let tries = ground.hasTowersAt(x, z) ? 5 : 0; tries > 0 && out.length === before; tries--) {
      emitTowers(lot, cell, scale, job)
    }
    if (out.length === before && ground.housesAt) emitClosedRows(lot, ground.housesAt(x, z), job)
  }
}

/** The kind of buildings on a block. Some blocks are built like another district, so that districts blend. */
function blockKind({ district, density }: RealizedCell, chance: number): District {
  if (district === 'downtown' && chance < 0.12) return 'midrise'
  if (district === 'midrise' && chance < 0.1) return 'residential'
  if (district === 'midrise' && chance > 0.34) return 'downtown'
  if (district === 'residential' && density > 0.42 && chance < 0.12) return 'midrise'
  return district
}
