// Small sums that every room needs. Those that draw with three.js already have more of them in its `MathUtils`.

export const clamp = (value: number, least: number, most: number): number => Math.max(least, Math.min(most, value))

/** `share` of the way from one value to the other. */
export const mix = (from: number, to: number, share: number): number => from + (to - from) * share

/** 0 below `from`, 1 above `to`, smooth between. */
export function smoothstep(from: number, to: number, value: number): number {
  const share = clamp((value - from) / (to - from), 0, 1)
  return share * share * (3 - 2 * share)
}

/** The share of a movement over the share of its time. */
export const easeInOutCubic = (t: number): number => (t < 0.5 ? 4 * t ** 3 : 1 - (2 - 2 * t) ** 3 / 2)

const TURN = 2 * Math.PI

/** The same direction within half a turn of 0: how far, and to which side. */
export function wrapAngle(angle: number): number {
  return angle - TURN * Math.ceil(angle / TURN - 0.5)
}
