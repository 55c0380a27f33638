/*
 * Lays out a data-centre campus in the frame of its cell: u runs along the halls and v from row to
 * row. `planCampus` fixes the sizes once, `emitHalls` places the rows with their roof units and
 * connectors, and `emitGrounds` puts the rest around them. The steps share one random stream, so
 * the halls must be drawn before the grounds for a trial run to give the same halls. Parts go
 * through `add`, which skips those without room.
 */
import { framePoint, type PlotFrame, plotFrame } from '../cells/cell'
import { insetPolygon, length2D, type Polygon, regularPolygon } from '../geometry2d'
import { CELL_INSET } from '../planFrame'
import { type DataCenterSignSite, Facade, Roof } from '../records'
import { type BuildJob, drawSeedFract, rect } from './footprints'
import { type AddPart, partsOf } from './industry'

/** Distance between two rows of halls, metres. */
const ROW_GAP = 14

export interface Campus {
  /**
   * Halls that were really added. It can be less than `requestedRows`, even 0, because a blocked
   * hall is skipped.
   */
  mainHalls: number
  /** Rows of halls that the plot has room for. */
  requestedRows: number
  /** Place of the roof sign, on the last hall. */
  sign: DataCenterSignSite | null
}

/**
 * Fills a cell with a data-centre campus: rows of halls, cooling towers, exhausts, generators and a wall. Null when the
 * cell is too small.
 */
export function emitDataCenter(quad: Polygon, job: BuildJob): Campus | null {
  const site = planCampus(quad, job)
  if (!site) return null
  const campus = emitHalls(site, job)
  emitGrounds(site, job)
  return campus
}

/** Adds only the halls of a campus, to learn how many fit. Draws the same random numbers as `emitDataCenter`. */
export function tryDataCenter(quad: Polygon, job: BuildJob): Campus | null {
  // The halls still go to `job.out`, and the draws still advance `job.random`.
  const site = planCampus(quad, job)
  return site && emitHalls(site, job)
}

interface CampusSite {
  plot: Polygon
  frame: PlotFrame
  add: AddPart
  rows: number
  hallLength: number
  hallDepth: number
  hallHeight: number
}

function planCampus(quad: Polygon, job: BuildJob): CampusSite | null {
  const plot = insetPolygon(quad, CELL_INSET + 4)
  const frame = plot && plotFrame(plot)
  if (!frame) return null
  const hallLength = Math.min(2 * frame.hu - 44, 120 + 50 * job.random())
  const room = 2 * frame.hv - 20
  // With hv = 90 the room is 160 m, so floor(2.22) = 2 rows fit. Each could be (160 - 14) / 2 = 73
  // m deep and is held to 64 m.
  const rows = Math.max(1, Math.min(3, Math.floor(room / 72)))
  const hallDepth = Math.min(64, (room - (rows - 1) * ROW_GAP) / rows)
  if (hallLength < 50 || hallDepth < 26) return null
  const hallHeight = 14 + 5 * job.random()
  return { plot, frame, add: partsOf(job, frame.angle), rows, hallLength, hallDepth, hallHeight }
}

function emitHalls(site: CampusSite, { random }: BuildJob): Campus {
  const { frame, add, rows, hallLength, hallDepth, hallHeight } = site
  const { ux, uz, angle } = frame
  const pitch = hallDepth + ROW_GAP
  const units = Math.min(10, Math.floor(hallLength / 16))
  const campus: Campus = { mainHalls: 0, requestedRows: rows, sign: null }
  for (let row = 0; row < rows; row++) {
    // Centres the rows on the plot: three rows with a pitch of 78 m lie at -78, 0 and 78.
    const v = (-(rows - 1) / 2) * pitch + row * pitch
    const centre = framePoint(frame, 0, v)
    // Drawn before the test for room. The roof units reuse it, so they count as the same building
    // as their hall.
    const seedFract = drawSeedFract(random)
    const hall = rect(centre, ux, uz, hallLength / 2, hallDepth / 2)
    if (!add(hall, 0, hallHeight, Facade.concrete, Roof.tar, seedFract)) continue
    campus.mainHalls++
    // Each added hall replaces the sign of the one before, so the last one keeps it. `maxH` stays
    // positive: the least depth of 26 m gives 2.24 m.
    campus.sign = {
      ...framePoint(frame, 0, v + hallDepth / 2),
      inX: uz,
      inZ: -ux,
      angle,
      yTop: hallHeight,
      maxW: hallLength - 12,
      maxH: 0.24 * hallDepth - 4,
    }

    const addOnRoof = (poly: Polygon, height: number) =>
      add(poly, hallHeight, hallHeight + height, Facade.metal, Roof.tar, seedFract, true)
    for (const line of [v - 0.26 * hallDepth, v + 0.26 * hallDepth]) {
      for (let i = 1; i <= units; i++) {
        // Leaves equal gaps at the ends too: 7 units on a 120 m hall are 15 m apart, from -45 to
        // 45.
        const u = -hallLength / 2 + (hallLength / (units + 1)) * i
        addOnRoof(rect(framePoint(frame, u, line), ux, uz, 4, 1.6), 2.4)
      }
    }
    addOnRoof(rect(centre, ux, uz, 0.42 * hallLength, 1.1), 1.6)

    if (row < rows - 1) {
      const between = framePoint(frame, (random() - 0.5) * hallLength * 0.4, v + pitch / 2)
      // The connector is 16 m deep and the gap 14 m, so it reaches 1 m into the row on either
      // side.
      const connector = rect(between, ux, uz, 7 + 5 * random(), 8)
      add(connector, 0, 7.5, Facade.concrete, Roof.tar, drawSeedFract(random))
    }
  }
  return campus
}

/** Adds cooling towers and exhausts on one side of the halls, generators on the other, and a wall with a gatehouse. */
function emitGrounds(site: CampusSite, { random }: BuildJob): void {
  const { plot, frame, add, hallLength } = site
  const { c, ux, uz, hu, hv, angle } = frame

  const cooling = drawSeedFract(random)
  const radius = 4.5 + 1.8 * random()
  // Stands 14 m clear of the halls, or nearer when the plot ends: with hu = 80, a 116 m hall and a
  // radius of 5 m, min(71, 77) = 71 leaves 8 m.
  const coolingU = Math.min(hu - radius - 4, hallLength / 2 + 14 + radius)
  const pitch = 2 * radius + 3
  // With hv = 30 and a pitch of 13 m, floor(48 / 13) = 3 towers fit.
  const towers = Math.max(2, Math.min(6, Math.floor((2 * hv - 12) / pitch)))
  for (let i = 0; i < towers; i++) {
    const centre = framePoint(frame, coolingU, (-(towers - 1) * pitch) / 2 + i * pitch)
    add(regularPolygon(centre, radius, 10, angle), 0, 12 + 5 * random(), Facade.metal, Roof.tar, cooling)
  }

  const exhaust = drawSeedFract(random)
  for (const v of [-7, 7]) {
    const stack = regularPolygon(framePoint(frame, coolingU - radius - 5, v), 1.6, 8, angle)
    add(stack, 0, 26 + 10 * random(), Facade.concrete, Roof.concrete, exhaust)
  }

  const power = drawSeedFract(random)
  const powerU = Math.max(-(hu - 7), -hallLength / 2 - 12)
  const generators = 3 + Math.floor(4 * random())
  for (let i = 0; i < generators; i++) {
    // Centres the row on the plot: three generators lie at -7.5, 0 and 7.5.
    const centre = framePoint(frame, powerU, 7.5 * (i - (generators - 1) / 2))
    add(rect(centre, ux, uz, 5, 1.6), 0, 3.4, Facade.metal, Roof.tar, power)
  }

  const wall = drawSeedFract(random)
  plot.forEach((a, i) => {
    const b = plot[(i + 1) % plot.length]
    const length = length2D(b.x - a.x, b.z - a.z)
    if (length < 40) return
    const middle = { x: (a.x + b.x) / 2, z: (a.z + b.z) / 2 }
    const toCentre = length2D(c.x - middle.x, c.z - middle.z)
    // Moves the middle of the wall 1.5 m from the plot's edge towards its centre.
    const at = {
      x: middle.x + (1.5 * (c.x - middle.x)) / toCentre,
      z: middle.z + (1.5 * (c.z - middle.z)) / toCentre,
    }
    // Stops 3 m short of both corners, so a 40 m side gets a 34 m wall.
    const poly = rect(at, (b.x - a.x) / length, (b.z - a.z) / length, length / 2 - 3, 0.45)
    add(poly, 0, 2.4, Facade.concrete, Roof.concrete, wall)
  })

  const gatehouse = rect(framePoint(frame, 0, hv - 7), ux, uz, 3.4, 2.2)
  add(gatehouse, 0, 3.2, Facade.concrete, Roof.concrete, drawSeedFract(random))
}
