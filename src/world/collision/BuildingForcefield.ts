/**
 * Something solid, seen from above: a wall, an axis-aligned box, a box in which only some of 8 × 8 cells are built on, or
 * a circle. World units; heights as they are while the city is not raised.
 */
export interface BuildingForcefield {
  /** The middle. */
  x: number
  z: number
  /** Of a circle. */
  r: number
  /** Of a box, else null. */
  halfX: number | null
  halfZ: number | null
  /** A circle around the middle that holds the whole shape. */
  broadR: number
  yMin: number
  yMax: number

  /** Built-on cells: bit 8 × row + column, rows along z. The first 32 bits are in `maskLo`. */
  maskLo?: number | null
  maskHi?: number | null
  maskCellSize?: number
  maskPadding?: number
  /** Rectangles that cover the cells: middle x, z, half width, half depth. */
  maskRects?: Float32Array
  /** The outline of the cells: from x, z, to x, z, outward normal x, z. */
  maskEdges?: Float32Array

  segmentAX?: number
  segmentAZ?: number
  segmentBX?: number
  segmentBZ?: number
  /** Points to the side from which the wall blocks. */
  segmentNX?: number
  segmentNZ?: number
  segmentTwoSided?: boolean
  segmentPadding?: number

  /** Whose it is, and the last search that saw it. The registry's own. */
  _sectionKey?: string
  _queryId?: number
}

/** A wall from a to b. Its normal may have any length; one of no length makes it block from both sides. */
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
