/** A point on a feather that overlaps others like a tile on a roof. */
export interface Scale {
  /** Position along the feather: 0 where it comes out from under the next one, 1 at its tip. */
  along: number
  /** Position across the feather: 0 in its middle, 1 at its rim. */
  rim: number
  /** The feather's random number, 0 to 1. */
  own: number
}

/** Writes the visible feather at a point into `scale`. `back` and `aside` are measured in feathers. */
export function scaleAt(scale: Scale, back: number, aside: number): Scale {
  const row = Math.floor(back)
  const rest = back - row
  const upper = across(row - 1, aside)
  const round = Math.hypot(rest, 2 * upper.off)
  const isUpper = round < 1
  const { off, number } = isUpper ? upper : across(row, aside)
  scale.along = isUpper ? 0.5 + rest / 2 : rest / 2
  scale.rim = isUpper ? round : Math.min(1, 2 * off)
  scale.own = chance(isUpper ? row - 1 : row, number)
  return scale
}

/**
 * The feather of a row at a place, and how far off its middle the place is. Every other row is shifted by half a
 * feather.
 */
function across(row: number, aside: number): { off: number; number: number } {
  const place = aside + (row & 1) / 2
  const number = Math.floor(place)
  return { off: Math.abs(place - number - 0.5), number }
}

function chance(row: number, number: number): number {
  const value = Math.sin(row * 127.1 + number * 311.7) * 43758.5453
  return value - Math.floor(value)
}
