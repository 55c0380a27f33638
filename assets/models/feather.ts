import { mix, smoothstep } from '@/core/maths'
import type { Surface, Vertex } from './Surface'

export interface Feather {
  length: number
  leading: number // width of the vane ahead of the quill
  trailing: number // width of the vane behind the quill
  thickness?: number
  tip?: number // share of the length that is rounded at the end
  /**
   * Share of the width that is left in the outer half. Below 1 the ends of spread feathers stand apart like fingers.
   */
  finger?: number
  /** Whether it has few vertices, for birds seen from far away. */
  isLowPoly?: boolean
}

/** Positions of the rows of vertices along the quill, 0 to 1. They lie closer where the outline turns. */
const flightRows = [0, 0.14, 0.32, 0.5, 0.66, 0.79, 0.89, 0.955, 0.99, 1]
const covertRows = [0, 0.35, 0.65, 0.85, 0.96, 1]
const lowPolyRows = [0, 0.84, 1]

/**
 * Cross-section of a feather, point by point around it: position across (1: leading edge, -1: trailing edge), and
 * height in thicknesses. The underside is one broad face on either side of the quill, so the normals of the edges lean
 * down with it: seen from above, every feather has a dark rim, even in light from all sides.
 */
const section = (rim: number) => [
  [1, 0],
  [0, -0.5],
  [-1, 0],
  [rim - 1, 0.5],
  [0, 1],
  [1 - rim, 0.5],
]
const flightSection = section(0.3)
const covertSection = section(0.12) // a finer rim, since coverts lie close together

/**
 * Adds one feather as a closed blade. `place` turns a point of the feather into a vertex of the bird. The point is
 * given by its distance along the quill, its distance ahead of the quill and its height. Seen from above with the tip
 * up, ahead is to the right.
 */
export function blade(
  surface: Surface,
  feather: Feather,
  place: (along: number, across: number, height: number) => Vertex,
): void {
  const { length, leading, trailing, thickness = 0.07, tip = 0.22, finger = 1, isLowPoly } = feather
  const at = (t: number, side: number, height: number) => {
    const round = t <= 1 - tip ? 1 : Math.sqrt(Math.max(0, 1 - ((t - 1 + tip) / tip) ** 2))
    const width = mix(0.55, 1, smoothstep(0, 0.3, t)) * mix(1, finger, smoothstep(0.34, 0.62, t)) * round
    const vane = side > 0 ? leading : trailing
    return place(t * length, side * vane * width, height * thickness * mix(1, 0.6, t))
  }
  if (isLowPoly) {
    // Two faces that meet over the quill like a roof, and a floor.
    surface.sheet(lowPolyRows.length, 3, (row, step) => at(lowPolyRows[row], step - 1, step === 1 ? 2 : -1))
    surface.sheet(lowPolyRows.length, 2, (row, step) => at(lowPolyRows[row], 1 - 2 * step, -1))
    return
  }
  const [rows, around] = length > 4 ? [flightRows, flightSection] : [covertRows, covertSection]
  surface.rings(rows.length, around.length, (row, step) => at(rows[row], around[step][0], around[step][1]))
}
