/** A feather among its neighbours, which lie like tiles on a roof. */
export interface Scale {
  /** 0: where it comes out from under the last one, 1: its tip. */
  along: number
  /** 0: its middle, 1: its rim. */
  rim: number
  /** Its own number between 0 and 1. */
  own: number
}

/** The feather that one sees at a point, `back` and `aside` measured in feathers. */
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

/** Every other row is shifted by half a feather. */
function across(row: number, aside: number): { off: number; number: number } {
  const place = aside + (row & 1) / 2
  const number = Math.floor(place)
  return { off: Math.abs(place - number - 0.5), number }
}

function chance(row: number, number: number): number {
  const value = Math.sin(row * 127.1 + number * 311.7) * 43758.5453
  return value - Math.floor(value)
}
