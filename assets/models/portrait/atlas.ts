import { clamp } from '@/core/maths'

/** Where each part has its place in the feather texture: left, top, width, height. Both sides of the bird share it. */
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

/** Its border belongs to nobody, so that no colour runs over from the next patch. */
const BORDER = 0.004

export function onPatch(patch: Patch, across: number, down: number): [number, number] {
  const [left, top, width, height] = atlas[patch]
  return [left + BORDER + across * (width - 2 * BORDER), top + BORDER + down * (height - 2 * BORDER)]
}

/** The other way round: which point of a patch a point of the texture shows. */
export function inPatch(patch: Patch, right: number, down: number): [number, number] {
  const [left, top, width, height] = atlas[patch]
  const share = (place: number, size: number) => clamp((place - BORDER) / (size - 2 * BORDER), 0, 1)
  return [share(right - left, width), share(down - top, height)]
}
