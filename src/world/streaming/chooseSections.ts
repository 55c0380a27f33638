import type { TilePlace } from '../tileSection'

/** Which sections around the bird are loaded. Numbers are tiles. */
export interface StreamingProfile {
  /** Half-width of the square around the bird's own tile. */
  around: number
  /** Rows beyond the square in the direction of flight. */
  rowsAhead: number
  /** Rows of the square that lie behind the bird. */
  rowsBehind: number
  /** Sections farther away than this, along x or along z, are removed. */
  reach: number
  /** Whether to keep only those sections that would be created now. True on phones. */
  strict: boolean
}

/** The direction of flight, along the nearer axis of the grid. */
export interface Heading {
  axis: 'x' | 'z'
  sign: 1 | -1
}

/** Direction of flight on the grid for the direction in which the bird faces. A diagonal counts as z. */
export function headingOf(facing: { x: number; z: number }): Heading {
  const axis = Math.abs(facing.x) > Math.abs(facing.z) ? 'x' : 'z'
  return { axis, sign: facing[axis] > 0 ? 1 : -1 }
}

/**
 * The sections that should exist now, the most urgent first: the square around the bird, then the rows ahead of it.
 */
export function sectionsToCreate(own: TilePlace, heading: Heading, profile: StreamingProfile): TilePlace[] {
  const { around, rowsAhead, rowsBehind } = profile
  const places: TilePlace[] = []
  for (let dx = -around; dx <= around; dx++) {
    for (let dz = -around; dz <= around; dz++) {
      const place = { gx: own.gx + dx, gz: own.gz + dz }
      if (ahead(place, own, heading) >= -rowsBehind) places.push(place)
    }
  }
  for (let row = around + 1; row <= around + rowsAhead; row++) {
    for (let side = -around; side <= around; side++) {
      const forward = row * heading.sign
      places.push(
        heading.axis === 'x'
          ? { gx: own.gx + forward, gz: own.gz + side }
          : { gx: own.gx + side, gz: own.gz + forward },
      )
    }
  }
  return places
}

export function isSectionKept(place: TilePlace, own: TilePlace, heading: Heading, profile: StreamingProfile): boolean {
  const { around, rowsAhead, rowsBehind, reach, strict } = profile
  const dx = place.gx - own.gx
  const dz = place.gz - own.gz
  if (Math.abs(dx) > reach || Math.abs(dz) > reach) return false
  if (!strict) return true
  const forward = ahead(place, own, heading)
  const side = heading.axis === 'x' ? dz : dx
  return Math.abs(side) <= around && forward <= around + rowsAhead && forward >= -rowsBehind
}

const ahead = (place: TilePlace, own: TilePlace, { axis, sign }: Heading) =>
  (axis === 'x' ? place.gx - own.gx : place.gz - own.gz) * sign
