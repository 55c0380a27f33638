// Maths for code that doesn't load three.js. Where three.js is used, its `MathUtils` has more of the kind.

export const clamp = (value: number, least: number, most: number): number => Math.max(least, Math.min(most, value))

/** Value at the share (0 to 1) of the way from `from` to `to`. */
export const mix = (from: number, to: number, share: number): number => from + (to - from) * share

/** Rises smoothly from 0 at `from` to 1 at `to`. */
export function smoothstep(from: number, to: number, value: number): number {
  const share = clamp((value - from) / (to - from), 0, 1)
  return share * share * (3 - 2 * share)
}

/** Progress (0 to 1) of a movement that starts and ends slowly, when the share `t` of its time has passed. */
export const easeInOutCubic = (t: number): number => (t < 0.5 ? 4 * t ** 3 : 1 - (2 - 2 * t) ** 3 / 2)

const TURN = 2 * Math.PI

/** Brings an angle in radians into the range from −π to π. */
export function wrapAngle(angle: number): number {
  return angle - TURN * Math.ceil(angle / TURN - 0.5)
}
