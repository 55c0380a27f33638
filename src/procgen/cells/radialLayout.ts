/*
 * Lays out a cell as a ring road with spokes, and falls back on a grid when the cell is small or
 * fewer than three spokes fit. The spokes come first, in order of their angle, because each block
 * is the land between one spoke and the next. Streets, blocks, the paved plaza and its fountain
 * are all added to the cell that is passed in.
 */
import { clamp } from '@/core/maths'
import type { Random } from '@/core/prng'
import { insetPolygon, lerpPoint, type Point, type Polygon, rayPolygonHit, regularPolygon } from '../geometry2d'
import type { CityGround } from '../ground/CityGround'
import { PLOT_INSET, ROAD_WIDTHS } from '../planFrame'
import { type PlotFrame, plotFrame, type RealizedCell } from './cell'
import { subdivideGrid } from './gridLayout'

/** A street from the ring road out to the edge of the cell. */
interface Spoke {
  ringPt: Point
  exit: Point
  /** Index of the cell's edge at which the street ends. */
  edge: number
  length: number
}

/** Lays out a ring road around a plaza, and streets that lead out of it. A cell too small for that gets a grid. */
export function subdivideRadial(cell: RealizedCell, inner: Polygon, ground: CityGround, random: Random): void {
  const frame = plotFrame(inner)
  const half = frame ? Math.min(frame.hu, frame.hv) : 0
  // At the smallest `half` of 78 m, 0.4 gives 31.2 m, which is raised to 36 m; a `half` of 200 m
  // gives 80 m.
  const ringR = clamp(0.4 * half, 36, 92)
  const spokes = frame && half >= 78 ? drawSpokes(inner, frame, half, ringR, random) : []
  if (!frame || spokes.length < 3) {
    subdivideGrid(cell, inner, random)
    return
  }

  const { c, angle } = frame
  const { district, streets } = cell
  const type = district === 'residential' ? 'residential' : 'secondary'
  const ring = regularPolygon(c, ringR, 12, angle)
  for (const { ringPt, exit } of spokes) streets.push({ type, district, points: [ringPt, exit] })
  // Points 0 to 6 and 6 to 0 form two open halves that share their ends, so the ring closes
  // without a street that ends where it starts.
  streets.push({ type, district, points: ring.slice(0, 7) })
  streets.push({ type, district, points: [...ring.slice(6), ring[0]] })

  const plaza = regularPolygon(c, ringR - ROAD_WIDTHS[type] / 2 - 1.5, 12, angle)
  if (ground.isFree(plaza, 'paving')) {
    cell.surfaces.push({ kind: 'paved', trees: true, poly: plaza })
    const radius = 3.5 + 2.5 * random()
    const height = 1.2 + 0.9 * random()
    cell.features.push({ kind: 'fountain', center: c, radius, height, angle })
  }

  // Blocks reach to the middle of the streets, and `PLOT_INSET` is taken off later. With a road of
  // 16 m and an inset of 6 m, the pad would be 2.5 m. If the inset fails, the block stays whole.
  const pad = Math.max(0, ROAD_WIDTHS[type] / 2 - PLOT_INSET + 0.5) // wide streets take more of the block
  const addBlock = (block: Polygon) => cell.blocks.push((pad > 0 && insetPolygon(block, pad)) || block)
  spokes.forEach((spoke, i) => {
    const next = spokes[(i + 1) % spokes.length]
    const corners = boundaryCornersBetween(inner, spoke.edge, next.edge)
    // Deep blocks are cut by a cross street: spokes of 160 and 170 m average 165 m, so they are
    // joined at 46% of their lengths.
    if ((spoke.length + next.length) / 2 > 150) {
      const m1 = lerpPoint(spoke.ringPt, spoke.exit, 0.46)
      const m2 = lerpPoint(next.ringPt, next.exit, 0.46)
      streets.push({ type, district, points: [m1, m2] })
      addBlock([spoke.ringPt, m1, m2, next.ringPt])
      addBlock([m1, spoke.exit, ...corners, next.exit, m2])
    } else {
      addBlock([spoke.ringPt, spoke.exit, ...corners, next.exit, next.ringPt])
    }
  })
}

function drawSpokes(inner: Polygon, { c, angle }: PlotFrame, half: number, ringR: number, random: Random): Spoke[] {
  // A `half` of 200 m gives 8 or 9 directions; one of 78 m gives 3 or 4, raised to 6.
  const count = clamp(Math.round((2 * Math.PI * half * 0.72) / 120) + Math.floor(2 * random()), 6, 12)
  const start = angle + random() * Math.PI * 2
  const spokes: Spoke[] = []
  for (let i = 0; i < count; i++) {
    const direction = start + (i / count) * Math.PI * 2
    const dx = Math.cos(direction)
    const dz = Math.sin(direction)
    const hit = rayPolygonHit(c, dx, dz, inner)
    // Leaves out spokes shorter than 30 m. The neighbours on both sides then share one wider
    // block.
    if (!hit || hit.t < ringR + 30) continue
    const ringPt = { x: c.x + dx * ringR, z: c.z + dz * ringR }
    spokes.push({ ringPt, exit: hit.point, edge: hit.edge, length: hit.t - ringR })
  }
  return spokes
}

/** The corners between two edges of a polygon, in the order of its outline. */
function boundaryCornersBetween(poly: Polygon, fromEdge: number, toEdge: number): Point[] {
  const corners: Point[] = []
  // From edge 1 to edge 3 this collects corners 2 and 3; on the same edge it collects none. The
  // outline must turn the same way as the spokes, or the corners of the far side are taken. The
  // length check ends the loop if `toEdge` is never met.
  for (let i = fromEdge; i !== toEdge && corners.length < poly.length; ) {
    i = (i + 1) % poly.length
    corners.push(poly[i])
  }
  return corners
}
