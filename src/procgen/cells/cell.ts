import { type Point, type Polygon, type Polyline, polygonCentroid } from '../geometry2d'
import type { District, ParkPath, RoadClass, TileSurface } from '../records'

/** The ground of one cell, in the plan's metres: open water, a park, a campus, or streets around blocks. */
export interface RealizedCell {
  quad: Polygon
  center: Point
  district: District
  density: number
  /** Factor for the height of the cell's buildings, 0.75 to 1.25. */
  heightMul: number
  isPark: boolean
  isWater: boolean
  isDataCenter?: true
  parkPoly: Polygon | null
  layout: CellLayout
  streets: CellStreet[]
  /**
   * Land between the middles of the streets around it. In a mapped cell these are plots, without streets and pavements.
   */
  blocks: Polygon[]
  /** What each block keeps free of houses, in the order of `blocks`. */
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
  /** Number of cuts that were made before this street cut a block in two. The higher, the smaller the street. */
  rank?: number
  points: Polyline
}

/** Ground that a block keeps free: a plaza has no houses at all, a reserved block has them along its edges only. */
export type BlockInterior = { kind: 'plaza' | 'reserved' } | null

export interface CellFeature {
  kind: 'fountain' | 'plinth' | 'pavilion'
  center: Point
  radius: number
  height: number
  angle: number
  /** Radius without trees, metres. When missing, it is 3 m more than `radius`. */
  clearRadius?: number
}

/** The oriented box of a polygon around the average of its corners. */
export interface PlotFrame {
  c: Point
  /** Unit vector along the first edge. The frame's second axis is (-uz, ux). */
  ux: number
  uz: number
  /** Half the size along (ux, uz), metres. */
  hu: number
  /** Half the size along (-uz, ux), metres. */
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

/** A place measured along a frame's axes: the reverse of `framePoint`. */
export const inFrame = ({ c, ux, uz }: Pick<PlotFrame, 'c' | 'ux' | 'uz'>, p: Point): Point => ({
  x: (p.x - c.x) * ux + (p.z - c.z) * uz,
  z: (p.z - c.z) * ux - (p.x - c.x) * uz,
})

export const cellKey = (cell: { kV: number; kH: number }): string => `${cell.kV},${cell.kH}`
