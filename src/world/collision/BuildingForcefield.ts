/**
 * A solid shape, seen from above: a wall, an axis-aligned box, a box in which only some of 8 × 8 cells are built on, or
 * a circle. Lengths are world units. Heights are those while no dive raises the city.
 */
export interface BuildingForcefield {
  /** Centre of the shape. */
  x: number
  z: number
  /** Radius, if the shape is a circle. */
  r: number
  /** Half the size of a box along x, null for other shapes. */
  halfX: number | null
  /** Half the size of a box along z, null for other shapes. */
  halfZ: number | null
  /** Radius of a circle around the centre that contains the whole shape. */
  broadR: number
  yMin: number
  yMax: number

  /**
   * Built-on cells of a box as bits, numbered 8 × row + column, with rows along z. `maskLo` holds the first 32 bits,
   * `maskHi` the others.
   */
  maskLo?: number | null
  maskHi?: number | null
  maskCellSize?: number
  maskPadding?: number
  /** Rectangles that cover the built-on cells, with four numbers each: centre x and z, half width, half depth. */
  maskRects?: Float32Array
  /** Outline of the built-on cells, with six numbers per edge: start x and z, end x and z, outward normal x and z. */
  maskEdges?: Float32Array

  segmentAX?: number
  segmentAZ?: number
  segmentBX?: number
  segmentBZ?: number
  /** x of the wall's normal, which points to the side from which the wall blocks. */
  segmentNX?: number
  segmentNZ?: number
  segmentTwoSided?: boolean
  segmentPadding?: number

  /** Section to which the shape belongs. Set by the registry. */
  _sectionKey?: string
  /** Number of the last search that found the shape. Set by the registry. */
  _queryId?: number
}

/**
 * Creates a wall from a to b. Its normal (`nx`, `nz`) may have any length; if the length is 0, the wall blocks from
 * both sides.
 */
export function createWall(
  ax: number,
  az: number,
  bx: number,
  bz: number,
  nx: number,
  nz: number,
  yMin: number,
  yMax: number,
  padding: number,
): BuildingForcefield {
  const length = Math.hypot(bx - ax, bz - az)
  const normal = Math.hypot(nx, nz)
  const segmentTwoSided = normal <= 1e-6
  return {
    x: (ax + bx) / 2,
    z: (az + bz) / 2,
    r: 0,
    halfX: null,
    halfZ: null,
    broadR: length / 2 + padding,
    yMin,
    yMax,
    segmentAX: ax,
    segmentAZ: az,
    segmentBX: bx,
    segmentBZ: bz,
    segmentNX: segmentTwoSided ? (az - bz) / length : nx / normal,
    segmentNZ: segmentTwoSided ? (bx - ax) / length : nz / normal,
    segmentTwoSided,
    segmentPadding: padding,
    _sectionKey: '',
    _queryId: 0,
  }
}
