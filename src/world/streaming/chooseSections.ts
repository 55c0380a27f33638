export interface Cell {
  gx: number
  gz: number
}

/** How much of the city lives around the bird. Numbers are cells. */
export interface StreamingProfile {
  /** Half-width of the block around the bird's own cell. */
  around: number
  /** Rows beyond the block in the direction of flight. */
  rowsAhead: number
  /** Rows of the block that lie behind the bird. */
  rowsBehind: number
  /** How far away a cell may be before it goes, in any direction. */
  reach: number
  /** Phones keep nothing but what they would make now. */
  strict: boolean
}

/** The direction of flight, along the nearer axis of the grid. */
export interface Heading {
  axis: 'x' | 'z'
  sign: 1 | -1
}

/** A diagonal counts as z. */
export function headingOf(facing: { x: number; z: number }): Heading {
  const axis = Math.abs(facing.x) > Math.abs(facing.z) ? 'x' : 'z'
  return { axis, sign: facing[axis] > 0 ? 1 : -1 }
}

/** The cells that should live now, the most urgent rows first: the block, then what lies ahead of it. */
export function cellsToCreate(own: Cell, heading: Heading, profile: StreamingProfile): Cell[] {
  const { around, rowsAhead, rowsBehind } = profile
  const cells: Cell[] = []
  for (let dx = -around; dx <= around; dx++) {
    for (let dz = -around; dz <= around; dz++) {
      const cell = { gx: own.gx + dx, gz: own.gz + dz }
      if (ahead(cell, own, heading) >= -rowsBehind) cells.push(cell)
    }
  }
  for (let row = around + 1; row <= around + rowsAhead; row++) {
    for (let side = -around; side <= around; side++) {
      const forward = row * heading.sign
      cells.push(
        heading.axis === 'x'
          ? { gx: own.gx + forward, gz: own.gz + side }
          : { gx: own.gx + side, gz: own.gz + forward },
      )
    }
  }
  return cells
}

export function isCellKept(cell: Cell, own: Cell, heading: Heading, profile: StreamingProfile): boolean {
  const { around, rowsAhead, rowsBehind, reach, strict } = profile
  const dx = cell.gx - own.gx
  const dz = cell.gz - own.gz
  if (Math.abs(dx) > reach || Math.abs(dz) > reach) return false
  if (!strict) return true
  const forward = ahead(cell, own, heading)
  const side = heading.axis === 'x' ? dz : dx
  return Math.abs(side) <= around && forward <= around + rowsAhead && forward >= -rowsBehind
}

const ahead = (cell: Cell, own: Cell, { axis, sign }: Heading) =>
  (axis === 'x' ? cell.gx - own.gx : cell.gz - own.gz) * sign
