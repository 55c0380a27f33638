import type { Random } from '@/core/prng'
import { distance2D, lerpPoint, type Polygon } from '../geometry2d'
import type { District } from '../records'
import type { RealizedCell } from './cell'

/** Range of the length of a block's longer side, metres. */
const BLOCK_SIZES: Readonly<Record<District, readonly [number, number]>> = {
  downtown: [62, 98],
  midrise: [70, 118],
  residential: [76, 132],
  industrial: [140, 230],
}
const MAX_CUTS = 8

interface GridOptions {
  /** Lets streets run askew, and makes blocks smaller. */
  oldtown?: boolean
  /** Factor for the size of blocks. */
  scale?: number
}

/** Cuts a quad in two, again and again, until its parts are blocks. Every cut is a street. */
export function subdivideGrid(
  cell: RealizedCell,
  quad: Polygon,
  random: Random,
  { oldtown = false, scale = 1 }: GridOptions = {},
): void {
  const { district } = cell
  const [low, high] = BLOCK_SIZES[district]
  const size = (oldtown ? 0.86 : 1) * scale
  const type = district === 'industrial' ? 'service' : 'residential'
  const open = [{ quad, rank: 0 }]
  for (let part = open.pop(); part; part = open.pop()) {
    const { rank } = part
    const [a, b, c, d] = part.quad
    const sideU = (distance2D(a, b) + distance2D(d, c)) / 2
    const sideV = (distance2D(a, d) + distance2D(b, c)) / 2
    const target = (low + (high - low) * random()) * size
    if (rank >= MAX_CUTS || Math.max(sideU, sideV) <= target) {
      cell.blocks.push(part.quad)
      continue
    }
    const t1 = 0.38 + 0.24 * random()
    const skew = 0.4 / (1 + 1.35 * rank) // the first cuts may be the most skewed
    const t2 = oldtown ? Math.max(0.22, Math.min(0.78, t1 + (random() - 0.5) * skew)) : t1
    const cutsU = sideU >= sideV
    const p = cutsU ? lerpPoint(a, b, t1) : lerpPoint(a, d, t1)
    const q = cutsU ? lerpPoint(d, c, t2) : lerpPoint(b, c, t2)
    cell.streets.push({ type, district, rank, points: [p, q] })
    open.push({ quad: cutsU ? [a, p, q, d] : [a, b, q, p], rank: rank + 1 })
    open.push({ quad: cutsU ? [p, b, c, q] : [p, q, c, d], rank: rank + 1 })
  }
}
