import { clamp } from '@/core/maths'

/** The area of each part in the feather texture, 0 to 1: left, top, width, height. Both sides of the bird share it. */
export const atlas = {
  body: [0, 0, 1, 0.5],
  wing: [0, 0.5, 1, 0.3],
  tail: [0, 0.8, 0.6, 0.2],
  leg: [0.6, 0.8, 0.2, 0.1],
  bill: [0.8, 0.8, 0.2, 0.1],
  eye: [0.6, 0.9, 0.1, 0.1],
  cere: [0.7, 0.9, 0.1, 0.1],
  claw: [0.8, 0.9, 0.1, 0.1],
  thigh: [0.9, 0.9, 0.1, 0.1],
} as const

export type Patch = keyof typeof atlas

/** Width of the unused border inside each area, so that no colour bleeds in from the next one. */
const BORDER = 0.004

/** Texture coordinates of a point on a patch. `across` and `down` go from 0 to 1. */
export function onPatch(patch: Patch, across: number, down: number): [number, number] {
  const [left, top, width, height] = atlas[patch]
  return [left + BORDER + across * (width - 2 * BORDER), top + BORDER + down * (height - 2 * BORDER)]
}

/** The reverse of `onPatch`: the point of a patch at the given texture coordinates. */
export function inPatch(patch: Patch, right: number, down: number): [number, number] {
  const [left, top, width, height] = atlas[patch]
  const share = (place: number, size: number) => clamp((place - BORDER) / (size - 2 * BORDER), 0, 1)
  return [share(right - left, width), share(down - top, height)]
}
