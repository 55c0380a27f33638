import type { Vector2 } from 'three'

/** A vertex in one pose: where each bone alone would carry it, and where it should be. */
export interface Example {
  byBone: readonly Vector2[]
  wanted: Vector2
}

/**
 * Finds shares of the bones, adding up to 1, that carry a vertex as near as possible to where it should be in every
 * example. Where the examples leave a choice, the shares stay close to `usual`. Projected gradient descent on a tiny
 * convex problem.
 */
export function fitShares(examples: readonly Example[], usual: readonly number[]): number[] {
  const loyalty = 0.3
  let shares = [...usual]
  let steepest = loyalty
  for (const { byBone, wanted } of examples) for (const point of byBone) steepest += point.distanceToSquared(wanted)
  for (let round = 0; round < 200; round++) {
    const slope = shares.map((share, i) => loyalty * (share - usual[i]))
    for (const { byBone, wanted } of examples) {
      let [x, y] = [-wanted.x, -wanted.y]
      for (const [i, point] of byBone.entries()) {
        x += shares[i] * point.x
        y += shares[i] * point.y
      }
      for (const [i, point] of byBone.entries()) slope[i] += (point.x - wanted.x) * x + (point.y - wanted.y) * y
    }
    const next = toShares(shares.map((share, i) => share - slope[i] / steepest))
    const settled = next.every((share, i) => Math.abs(share - shares[i]) < 1e-4)
    shares = next
    if (settled) break
  }
  return shares
}

/** The nearest set of numbers that are not negative and add up to 1. */
function toShares(values: number[]): number[] {
  const sorted = [...values].sort((a, b) => b - a)
  let [sum, excess] = [0, 0]
  for (const [i, value] of sorted.entries()) {
    sum += value
    const candidate = (sum - 1) / (i + 1)
    if (value > candidate) excess = candidate
  }
  return values.map((value) => Math.max(0, value - excess))
}
