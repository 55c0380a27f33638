import { type Point, type Polygon, type Polyline, polygonCentroid } from '../geometry2d'
import type { District, ParkPath, RoadClass, TileSurface } from '../records'

/** The ground of one cell, in the plan's metres: open water, a park, a campus, or streets around blocks. */
export interface RealizedCell {
  quad: Polygon
  center: Point
  district: District
  density: number
  /** 0.75 to 1.25: some quarters build taller than others. */
  heightMul: number
  isPark: boolean
  isWater: boolean
  isDataCenter?: true
  parkPoly: Polygon | null
  layout: CellLayout
  streets: CellStreet[]
  /** Between the middles of their streets. Mapped ones are plots: without streets and pavements. */
  blocks: Polygon[]
  /** One for each block. */
  blockInteriors: BlockInterior[]
  surfaces: TileSurface[]
  paths: ParkPath[]
  ponds: Polygon[]
  features: CellFeature[]
}

export type CellLayout = 'grid' | 'oldtown' | 'radial' | 'superblock' | 'datacenter' | 'mapped'

export interface CellStreet {
  type: RoadClass
  district: District
  /** Of a street that cut a block in two: how many cuts came before it. */
  rank?: number
  points: Polyline
}

/** A plaza has no houses, a reserved block has them along its edges only. */
export type BlockInterior = { kind: 'plaza' | 'reserved' } | null

export interface CellFeature {
  kind: 'fountain' | 'plinth' | 'pavilion'
  center: Point
  radius: number
  height: number
  angle: number
  /** Free of trees, when it is not 3 m more than the radius. */
  clearRadius?: number
}

/** The oriented box of a polygon around the average of its corners. */
export interface PlotFrame {
  c: Point
  /** Unit vector along the first edge. The other axis, n, is (-uz, ux). */
  ux: number
  uz: number
  /** Half the size along u and along n. */
  hu: number
  hv: number
  angle: number
}

export function plotFrame(poly: Polygon): PlotFrame | null {
  const [a, b] = poly
  const length = Math.sqrt((b.x - a.x) ** 2 + (b.z - a.z) ** 2)
  if (length < 1e-6) return null
  const ux = (b.x - a.x) / length
  const uz = (b.z - a.z) / length
  const c = polygonCentroid(poly)
  let hu = 0
  let hv = 0
  for (const p of poly) {
    hu = Math.max(hu, Math.abs((p.x - c.x) * ux + (p.z - c.z) * uz))
    hv = Math.max(hv, Math.abs((p.z - c.z) * ux - (p.x - c.x) * uz))
  }
  return { c, ux, uz, hu, hv, angle: Math.atan2(uz, ux) }
}

/** The point `a` along a frame's first axis and `b` along its second. */
export const framePoint = ({ c, ux, uz }: Pick<PlotFrame, 'c' | 'ux' | 'uz'>, a: number, b: number): Point => ({
  x: c.x + a * ux - b * uz,
  z: c.z + a * uz + b * ux,
})

export const cellKey = (cell: { kV: number; kH: number }): string => `${cell.kV},${cell.kH}`
