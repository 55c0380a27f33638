import type { Random } from '@/core/prng'
import { insetPolygon, type Polygon } from '../geometry2d'
import { plotFrame, type RealizedCell } from './cell'
import { subdivideGrid } from './gridLayout'

/**
 * Lays out a ring street with a band of blocks outside it and large blocks inside. A cell too small for that gets a
 * grid.
 */
export function subdivideSuperblock(cell: RealizedCell, inner: Polygon, random: Random): void {
  const ring = insetPolygon(inner, 32 + 16 * random())
  const frame = ring && plotFrame(ring)
  if (!frame || Math.min(frame.hu, frame.hv) < 30) {
    subdivideGrid(cell, inner, random)
    return
  }

  const { district } = cell
  const next = (i: number) => (i + 1) % ring.length
  const sides = ring.map((p, i) => [p, ring[next(i)]])
  const connectors = ring.map((p, i) => [p, inner[i]])
  for (const points of [...sides, ...connectors]) cell.streets.push({ type: 'residential', district, points })
  cell.blocks.push(...ring.map((p, i) => [inner[i], inner[next(i)], ring[next(i)], p]))
  subdivideGrid(cell, ring, random, { scale: 1.55 })
}
